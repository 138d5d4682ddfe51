import { Injectable, inject } from '@angular/core';
import { ShipToAccountType } from '../../data/entities/accounts';
import { AccountRelationship } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import type { LeftJoinSpec } from '../../data/sql/rule-query';
import { allOf, among, is, live, where } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, isIn } from '../../sync/remote-queries';
import { AccountService } from './account.service';
import { RelationshipTypeName } from './relationship-type.service';

const liveRelated = (table: string, alias: string, property: string, joinProperty: string): LeftJoinSpec => ({
  ...{ table, alias, property, joinProperty },
  onExtraQuery: `${alias}.deleted_at IS NULL`,
});

/** Links between accounts, such as the places where a customer has his orders delivered. */
@Injectable({ providedIn: 'root' })
export class AccountRelationshipService extends RemoteModelService<AccountRelationship> {
  readonly modelType = AccountRelationship;
  readonly tableAlias = 'account_relationship';
  readonly modelApiPath = 'account-relationships';
  override readonly modelStorageKey = 'account-relationships';

  private readonly accountService = inject(AccountService);

  /** Links are few and say nothing of their changes, so all of them come each time. */
  override async getRemoteParams(): Promise<RemoteFindParams> {
    const accounts = await this.accountService.findLocalWhereP({
      ...allOf(among('ocf_account_type_3_id', this.accountService.mapAllSubTypes())),
      selection: ['id'],
    });
    return {
      limit: 1000,
      appends: ['false'],
      query: all(
        isIn(
          'account_id',
          'integer',
          accounts.map(({ id }) => id),
        ),
      ),
    };
  }

  /** The customers who have their orders delivered to ship-to accounts of this owner. */
  async findSoldToIds(ownerId: number): Promise<number[]> {
    const rows = await this.findLocalWhereP(
      allOf(
        live(),
        is('rel_type.name', RelationshipTypeName.SHIP_TO),
        is('rel_account.owner_id', ownerId),
        is('rel_account.ocf_account_type_3_id', ShipToAccountType.SHIP_TO),
      ),
      [
        { ...liveRelated('accounts', 'rel_account', 'id', 'rel_account_id'), columns: [] },
        { ...liveRelated('relationship_types', 'rel_type', 'id', 'relationship_type_id'), columns: [] },
      ],
    );
    return rows.map(({ account_id }) => account_id);
  }

  /** An account under the same SAP number is the customer himself. */
  async findShipToAddressIds(accountId: number, sapId: string | null): Promise<number[]> {
    const rows = await this.findLocalWhereP(
      allOf(
        is('account_id', accountId),
        live(),
        is('rel_type.name', RelationshipTypeName.SHIP_TO),
        where('rel_address.id', '!=', null),
        where('rel_account.sap_id', '!=', sapId),
      ),
      [
        liveRelated('addresses', 'rel_address', 'account_id', 'rel_account_id'),
        liveRelated('accounts', 'rel_account', 'id', 'rel_account_id'),
        liveRelated('relationship_types', 'rel_type', 'id', 'relationship_type_id'),
      ],
    );
    return rows.map(row => (row as unknown as { rel_address_id: number }).rel_address_id);
  }
}
