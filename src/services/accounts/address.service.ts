import { Injectable, inject } from '@angular/core';
import { Account, Address } from '../../data/entities/accounts';
import type { OneOrMany } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { allOf, among, live } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { liveValues } from '../live-values';
import { AccountRelationshipService } from './account-relationship.service';
import { OwnerDelegationService } from './owner-delegation.service';

export interface ShipToAccount {
  accountId: number;
  sapId: string | null;
}

/** Where accounts are, and where their orders can be delivered. */
@Injectable({ providedIn: 'root' })
export class AddressService extends RemoteModelService<Address> {
  readonly modelType = Address;
  readonly tableAlias = 'address';
  readonly modelApiPath = 'addresses';
  override readonly modelStorageKey: string = 'addresses';

  private readonly accountRelationshipService = inject(AccountRelationshipService);
  private readonly ownerDelegationService = inject(OwnerDelegationService);

  override async getRemoteParams(since: string): Promise<OneOrMany<RemoteFindParams>> {
    return this.paramsBelow('account_id', 'integer', await this.accountIds(), since, { limit: 1000 });
  }

  override async synchroniseP(): Promise<void> {
    await super.synchroniseP();
    await this.removeUnlistedBelow('account_id', await this.accountIds());
  }

  /** The addresses of the ship-to accounts; the own main address comes last, when the user handles the account. */
  async getShipToAddressIds({ accountId, sapId }: ShipToAccount): Promise<number[]> {
    const [ids, isHandled, main] = await Promise.all([
      this.accountRelationshipService.findShipToAddressIds(accountId, sapId),
      this.isHandledByUser(accountId),
      this.findOneLocalP({ account_id: accountId, main_address: 1, deleted_at: null }),
    ]);
    return isHandled && main?.id ? [...ids, main.id] : ids;
  }

  async getShipToAddresses(account: ShipToAccount): Promise<Address[]> {
    return this.findLocalWhereP({
      ...allOf(among('id', await this.getShipToAddressIds(account)), live()),
      orderBy: { sort: 'address', order: 'ASC' },
    });
  }

  private accountIds(): Promise<number[]> {
    return liveValues(this.databaseService, Account, 'id');
  }

  private async isHandledByUser(accountId: number): Promise<boolean> {
    const account = await this.databaseService.getRepository(Account).findOneBy({ id: accountId });
    if (!account) return false;
    const user = await this.getAuthenticatedUserP();
    if (user && account.owner_id === user.id) return true;
    return !!(await this.ownerDelegationService.checkIfAccountIsDelegated(accountId));
  }
}
