import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { AccountOpportunityPhase, Opportunity } from '../../data/entities/links';
import type { RemoteFindParams } from '../../data/remote-params';
import { RemoteModelService } from '../../sync/remote-model.service';
import { liveValues } from '../live-values';
import { stdList } from '../common/joins';

/** The phases that an opportunity has gone through. */
@Injectable({ providedIn: 'root' })
export class AccountOpportunityPhaseService extends RemoteModelService<AccountOpportunityPhase> {
  readonly modelType = AccountOpportunityPhase;
  readonly tableAlias = 'account_opportunity_phase';
  readonly modelApiPath = 'account-opportunity-phases';
  override readonly modelStorageKey = 'account-opportunity-phases';

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const opportunities = await liveValues(this.databaseService, Opportunity, 'id');
    return this.paramsBelow('account_opportunity_id', 'integer', opportunities, since);
  }

  getAccountOpportunityPhasesHistoric(account_opportunity_id: number): Observable<AccountOpportunityPhase[]> {
    return streamOf(this.findLocalP({ account_opportunity_id, deleted_at: null }, [stdList('phase', 'phase_id')]));
  }
}
