import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { CampaignStatus } from '../../data/entities/surveys';
import { VisitCampaign } from '../../data/entities/visits';
import type { OneOrMany } from '../../data/local-model.service';
import { allOf, is } from '../../data/sql/rules';
import { related, stdList } from '../common/joins';
import { LinkTableService } from '../common/link-table.service';

/** Which campaigns belong to a visit: those that target its account. */
@Injectable({ providedIn: 'root' })
export class VisitCampaignService extends LinkTableService<VisitCampaign> {
  readonly modelType = VisitCampaign;
  readonly tableAlias = 'visit_campaign';
  readonly linkColumns: ['visit_id', 'campaign_id'] = ['visit_id', 'campaign_id'];

  initializeTable(): Observable<OneOrMany<VisitCampaign>> {
    return streamOf(this.linkTargets());
  }

  getActiveCampaignsByVisit(visitId: number | null): Observable<VisitCampaign[]> {
    return streamOf(
      this.findLocalWhereP(allOf(is('visit_id', visitId), is('status.id', CampaignStatus.ACTIVE)), [
        related('campaigns', 'campaign', 'campaign_id'),
        stdList('status', 'campaign.status_id'),
      ]),
    );
  }

  private async linkTargets(): Promise<VisitCampaign[]> {
    const pairs: Pick<VisitCampaign, 'visit_id' | 'campaign_id'>[] = await this.connection.query(
      `SELECT DISTINCT visit.id AS visit_id, target.campaign_id FROM visits visit
       INNER JOIN campaign_targets target ON target.targetable_id = visit.account_id
       WHERE visit.deleted_at IS NULL AND visit.id IS NOT NULL`,
    );
    return this.upsertLocalP(pairs);
  }
}
