import { Injectable } from '@angular/core';
import { type Observable } from 'rxjs';
import { streamOf } from '../../core/streams';
import { Survey } from '../../data/entities/surveys';
import { Visit, VisitSurvey } from '../../data/entities/visits';
import { writeRecords } from '../../data/record-writer';
import type { RemoteFindParams } from '../../data/remote-params';
import type { Rule, RuleGroup } from '../../data/sql/rule-query';
import { toEntity } from '../../data/entity-copy';
import { allOf, among, is } from '../../data/sql/rules';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, isIn } from '../../sync/remote-queries';
import type { StoreOptions } from '../../sync/store-from-server';
import { liveValues } from '../live-values';
import { missingPairs } from '../common/missing-pairs';

/** The server names the visit that a survey belongs to beside the survey's columns, in one row for each visit. */
const VISIT = 'visits.id';

/** Questionnaires that go with single visits. */
@Injectable({ providedIn: 'root' })
export class SurveyService extends RemoteModelService<Survey> {
  readonly modelType = Survey;
  readonly tableAlias = 'survey';
  readonly modelApiPath = 'surveys';
  override readonly modelStorageKey: string = 'surveys';

  /** Always the whole selection: a visit may have got an old survey. */
  override async getRemoteParams(_since: string): Promise<RemoteFindParams> {
    const visits = await liveValues(this.databaseService, Visit, 'id');
    return { fields: ['surveys.*', VISIT], query: all(isIn(VISIT, 'string', visits)) };
  }

  override async getLocalRules(): Promise<RuleGroup> {
    return allOf(is('sfa_store_types_ids', null));
  }

  findLocalSurveysP(): Promise<Survey[]> {
    return this.findLocalP();
  }

  /** Also one that was replaced since: its answers stay readable. */
  getSurveyByUuidP(uuid: string): Promise<Survey | null> {
    return this.findOneLocalP({ uuid });
  }

  getSurveyByIdP(id: number): Promise<Survey | null> {
    return this.findOneLocalP({ id });
  }

  getSurveysByIds(ids: number[]): Observable<Survey[]> {
    const byId: Rule = among('id', ids);
    return streamOf(this.findLocalWhereP(allOf(byId)));
  }

  override async storeFromServer(rows: object[], options?: StoreOptions): Promise<Survey[]> {
    // Only one row of each survey gets as far as being stored.
    await this.linkVisits(rows);
    return super.storeFromServer(rows, options);
  }

  private async linkVisits(rows: object[]): Promise<void> {
    const links = (rows as (Partial<Survey> & { [VISIT]?: number })[])
      .filter(row => row[VISIT])
      .map(row => ({ visit_id: row[VISIT]!, survey_id: row.id! }));
    const missing = await missingPairs(this.databaseService, VisitSurvey, ['visit_id', 'survey_id'], links);
    const records = missing.map(link => toEntity(VisitSurvey, link));
    await writeRecords(this.connection, VisitSurvey, records);
  }
}
