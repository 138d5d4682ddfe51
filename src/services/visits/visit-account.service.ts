import { Injectable } from '@angular/core';
import { Account } from '../../data/entities/accounts';
import { Visit } from '../../data/entities/visits';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { liveValues } from '../live-values';

const APPENDS = [
  'role',
  'painter_segment',
  'industry_code_1_description',
  'industry_code_3_description',
  'is_buying',
  'country_id',
  'parent_name',
  'sales_group',
  'sap_customer_group_code',
  'sap_customer_group_1_code',
  'visits_planned',
  'visits_completed',
  'sales_office_code',
  'customer_reference_value_number',
  'cam_payment_term_code',
  'erp_system',
  'is_one_sap_trellis',
  'is_orvel',
  'sap_type',
  'currency',
  'delegated_owner_display_name',
  'advanced_search_display_name',
  'last_visit_date',
  'next_visit_date',
];

/** The accounts of the user's visits. */
@Injectable({ providedIn: 'root' })
export class VisitAccountService extends RemoteModelService<Account> {
  readonly modelType = Account;
  readonly tableAlias = 'account';
  readonly modelApiPath = 'accounts';
  override readonly modelStorageKey = 'visit-accounts';

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const ids = await liveValues(this.databaseService, Visit, 'account_id');
    return this.paramsBelow('id', 'string', ids, since, { appends: APPENDS });
  }
}
