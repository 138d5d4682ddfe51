import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { addressBelow } from '../../core/address';
import { Account, AccountStatus, Address, Contact, OcfAccountType3 } from '../../data/entities/accounts';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { ModelClass } from '../../data/models';
import type { RemoteFindParams } from '../../data/remote-params';
import type { Rule, RuleGroup } from '../../data/sql/rule-query';
import { allOf, among, anyOf, is, live, where } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, changedSince, equal, notIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { findDependants, removeRows } from '../common/cascade';
import { included, uniqueBy } from '../common/included';
import { accountJoins, mainAddress, mainContact, stdList } from '../common/joins';
import {
  countUnplannedAccounts,
  findPlannedAccounts,
  isFullyPlanned,
  type OwnerTargets,
  readTargetsByOwner,
  sumEngagementTargets,
} from './account-figures';
import { accountIcon } from './account-icons';
import { findAccountsByOrderAge, findAccountsWithoutOrders } from './order-age';

export const NEVER_DOWNLOADED = [
  AccountStatus.DORMANT,
  AccountStatus.CLOSED,
  AccountStatus.REJECTED,
  AccountStatus.INACTIVE,
];

const IS_STORE: Rule = is('ocf_account_type_3_id', OcfAccountType3.SSO);
const SEARCHED = ['name', 'primary_address', 'address.city', 'address.district'];

const OUTLET_KINDS = [
  OcfAccountType3.E_TAIL,
  OcfAccountType3.LSO,
  OcfAccountType3.SSO,
  OcfAccountType3.WHOLESALER_DISTRIBUTOR,
  OcfAccountType3.WHOLESALER_RESELLER,
  OcfAccountType3.APPLICATOR_PAINTER_COATER_JOBBER,
  OcfAccountType3.SPECIFIER,
  OcfAccountType3.CONTRACTOR,
];

/** The customers, stores and other outlets that the user works with. */
@Injectable({ providedIn: 'root' })
export class AccountService extends RemoteModelService<Account> {
  readonly modelType = Account;
  readonly tableAlias = 'account';
  readonly modelApiPath = 'accounts';
  override readonly modelStorageKey: string = 'accounts';
  override readonly apiIncludes = ['primaryAddress'];

  override async getRemoteParams(since: string): Promise<RemoteFindParams> {
    const user = await this.getAuthenticatedUserP();
    const seesAll = user?.hasPermissions(['visit_plan_approval_tarvik_sfa_app']);
    return {
      include: this.apiIncludes,
      appends: ['false'],
      query: all(
        notIn('status_id', 'integer', NEVER_DOWNLOADED),
        changedSince(since),
        ...(seesAll ? [] : [equal('owner_id', 'integer', user?.id)]),
      ),
    };
  }

  findRemoteAccounts({ latestSyncDate }: { latestSyncDate: string }): Promise<Row[]> {
    return this.getRemoteDataP(latestSyncDate);
  }

  /** Lists show the main address without a join. */
  override adaptRemoteRows(rows: Row[]): Row[] {
    return rows.map(account => {
      const [main] = included<Pick<Address, 'address' | 'lat' | 'lon'>>(account, 'primaryAddress');
      if (!main) return account;
      const { address, lat, lon } = main;
      return { ...account, primary_address: address, primary_address_lat: lat, primary_address_lon: lon };
    });
  }

  /** Addresses and contacts go with their account. */
  override async deleteLocalP(data: OneOrMany<Writable<Account>>): Promise<OneOrMany<Account> | undefined> {
    for (const { id, uuid } of asList(data)) {
      const find = (type: ModelClass) =>
        findDependants(this.databaseService, { type, column: 'account_id', values: [id] });
      const addresses = await find(Address);
      const contacts = await find(Contact);
      const numbers = { addresses_number: addresses.length, contacts_number: contacts.length };
      this.slog('debug', { uuid, ...numbers }, 'Preparing to delete account and its relations', 'delete-local');
      await removeRows(this.databaseService, Address, addresses);
      await removeRows(this.databaseService, Contact, contacts);
    }
    return super.deleteLocalP(data);
  }

  getAccountByUuid(uuid: string): Observable<Account | null> {
    return streamOf(this.findOneLocalP({ uuid, deleted_at: null }, accountJoins));
  }

  getAccountById(id: number): Observable<Account | null> {
    return streamOf(this.findOneLocalP({ id, deleted_at: null }));
  }

  getAccontByIds(ids: number[]): Promise<Account[]> {
    return this.findLocalWhereP(allOf(live(), among('id', ids)));
  }

  async findStores({ searchQuery, filterBy }: { searchQuery?: string; filterBy?: Rule | RuleGroup } = {}): Promise<
    Account[]
  > {
    const matches = (property: string): Rule => where(property, 'LIKE', `%${searchQuery}%`);
    const search: RuleGroup[] = searchQuery ? [anyOf(...SEARCHED.map(matches))] : [];
    const rules = [live(), IS_STORE, ...search, ...(filterBy ? [filterBy] : [])];
    // The address comes first: the others are then looked up only for stores that match.
    const stores = await this.findLocalWhereP(allOf(...rules), [
      mainAddress('id'),
      stdList('account_type', 'store_type_id'),
      mainContact('id'),
    ]);
    // Two main contacts give their store twice.
    return uniqueBy(stores, 'uuid');
  }

  getAccountStoreTypes(): Promise<number[]> {
    return this.findStoreValues('store_type_id');
  }

  getAccountStatusTypes(): Promise<number[]> {
    return this.findStoreValues('status_id');
  }

  async getEngagementTarget(userId?: number): Promise<number> {
    return sumEngagementTargets(this.getEntityManager(), await this.orSignedIn(userId));
  }

  async getProspectAmount(userId?: number): Promise<number> {
    const owner: Rule = is('owner_id', await this.orSignedIn(userId));
    const isProspect: Rule = is('is_prospect', 1);
    return this.countWhereP(allOf(live(), owner, isProspect));
  }

  getTargetsByOwner(ownerIds: number[]): Promise<Map<number, OwnerTargets>> {
    return readTargetsByOwner(this.getEntityManager(), ownerIds);
  }

  async getPlannedAccounts(visitPlanUuid: string, ownerId: number): Promise<number> {
    return (await findPlannedAccounts(this.getEntityManager(), visitPlanUuid, ownerId)).length;
  }

  async getFullyPlannedAccounts(visitPlanUuid: string, ownerId: number): Promise<number> {
    const planned = await findPlannedAccounts(this.getEntityManager(), visitPlanUuid, ownerId);
    return planned.filter(isFullyPlanned).length;
  }

  countUnplannedByVisitPlan({ uuid, owner_id }: { uuid: string; owner_id: number | null }): Promise<number> {
    return countUnplannedAccounts(this.getEntityManager(), uuid, owner_id);
  }

  getAccountsWithNoOrdersLastWeek(): Promise<{ id: number }[]> {
    return findAccountsByOrderAge(this.getEntityManager(), 8);
  }

  getAccountsWithNoOrdersLastMonth(): Promise<{ id: number }[]> {
    return findAccountsByOrderAge(this.getEntityManager(), 29);
  }

  getAccountsWithNoOrders(): Promise<{ id: number }[]> {
    return findAccountsWithoutOrders(this.getEntityManager());
  }

  /** One row for each delegation that hands over this account by name on that day. */
  getDelegateAccounts(accountId: number, date: string): Promise<Account[]> {
    const rules: Rule[] = [
      is('id', accountId),
      where('owner_delegation.start_date', '<=', date),
      where('owner_delegation.end_date', '>=', date),
      is('owner_delegation.all_accounts', 0),
    ];
    return this.findLocalWhereP(allOf(...rules), [
      { table: 'account_owner_delegation', alias: 'delegated_account', property: 'account_id', joinProperty: 'id' },
      {
        table: 'owner_delegations',
        alias: 'owner_delegation',
        property: 'id',
        joinProperty: 'delegated_account.owner_delegation_id',
      },
    ]);
  }

  mapAllSubTypes(): number[] {
    return OUTLET_KINDS;
  }

  getSubTypeSfaIcon(type?: number | null): string {
    return accountIcon(type);
  }

  /** The surveys that the server offers for the account; none without a connection. */
  async findSurveysByAccount({ uuid }: { uuid: string }): Promise<object[]> {
    const url = addressBelow(this.apiUrl('accounts/available-surveys'), uuid);
    try {
      return (await this.read<object[] | undefined>(headers => this.httpNative.get(url, {}, headers))) ?? [];
    } catch {
      return [];
    }
  }

  private async findStoreValues(column: 'store_type_id' | 'status_id'): Promise<number[]> {
    const isSet: Rule = where(column, '!=', null);
    const query = { ...allOf(live(), isSet, IS_STORE), selection: [column], groupBy: column };
    return (await this.findLocalWhereP(query)).map(account => account[column]!);
  }

  private async orSignedIn(userId?: number): Promise<number | undefined> {
    return userId ?? (await this.getAuthenticatedUserP())?.id ?? undefined;
  }
}
