/*
 * Runs the account downloads of both editions against a real local backend filled with demo data.
 * For each edition it logs in, opens the user's database, synchronises the services one after
 * another and counts the rows that each has stored. It proves that no download stays empty, not
 * that the rows are right.
 */
import { loadDemo } from '../../../backend/load-demo';
import { startBackend } from '../../../backend/server';
import { environment, useBackEndsBelow } from '../../core/environment';
import { Feedback } from '../../core/feedback';
import { createEngine } from '../../testing/engine';
import { AuthService } from '../users/auth.service';
import { AccountAccountGroupService } from './account-account-group.service';
import { AccountContactService } from './account-contact.service';
import { AccountGroupService } from './account-group.service';
import { AccountOwnerDelegationService } from './account-owner-delegation.service';
import { AccountRelationshipService } from './account-relationship.service';
import { AccountStoreService } from './account-store.service';
import { AccountService } from './account.service';
import { AddressService } from './address.service';
import { AssortmentPlanService } from './assortment-plan.service';
import { MyAccountsService } from './my-accounts.service';
import { MyAddressesService } from './my-addresses.service';
import { OwnerDelegationService } from './owner-delegation.service';
import { RelationshipTypeService } from './relationship-type.service';

// The environment is one shared object, so this holds for both editions and has to be set before
// the first engine is created.
environment.apploggw.enabled = false;

/**
 * The order matters, because the services run in turn. An accounts service comes first in both
 * lists: AccountContactService builds its queries from the ids of stored accounts and would find
 * none otherwise.
 */
const services = {
  sfa: [
    MyAccountsService,
    AccountContactService,
    MyAddressesService,
    OwnerDelegationService,
    AccountOwnerDelegationService,
    AssortmentPlanService,
    AccountRelationshipService,
    RelationshipTypeService,
    AccountGroupService,
    AccountAccountGroupService,
  ],
  crm: [AccountService, AccountStoreService, AccountContactService, AddressService, AssortmentPlanService],
};

test.each(['sfa', 'crm'] as const)(
  'a demo user of the %s edition gets rows from every download',
  async edition => {
    const data = loadDemo(edition, 'demo');
    const backend = await startBackend({ data });
    // Has to come before the login, which would otherwise go to another address than the backend
    // just started.
    useBackEndsBelow(backend.url);
    const { get, openDatabase } = await createEngine({}, [{ provide: Feedback, useValue: {} }]);
    const [{ username, password }] = data.users;
    await get(AuthService).login(username, password);
    // The database is opened under the user's name, and before the loop, whose services store
    // their rows in it.
    await openDatabase(username);
    const counts: Record<string, number> = {};
    for (const type of services[edition]) {
      // The cast is for the compiler only. The loop uses nothing beyond what these services have
      // in common.
      const service = get(type as typeof AccountService);
      await service.synchroniseOneWayP();
      counts[service.modelStorageKey] = await service.countWhereP();
    }
    // Compares the empty downloads with an empty list, so a failure shows the storage keys of
    // those that got no rows.
    expect(Object.entries(counts).filter(([, count]) => !count)).toEqual([]);
    await backend.close();
  },
  30_000,
);
