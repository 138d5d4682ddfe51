import { inject, Injectable } from '@angular/core';
import type { Account } from '../../data/entities/accounts';
import type { Survey, SurveyResponse } from '../../data/entities/surveys';
import { type Attachment, AttachmentType } from '../../data/entities/tasks';
import type { Visit } from '../../data/entities/visits';
import { allOf, anyOf, is, live, where } from '../../data/sql/rules';
import { AccountStoreService } from '../accounts/account-store.service';
import { VisitAttachmentService } from '../attachments/visit-attachment.service';
import { related } from '../common/joins';
import { ModelClassName } from '../common/model-classes';
import { StoreSurveyResponseService } from '../surveys/store-survey-response.service';
import { StoreSurveyService } from '../surveys/store-survey.service';

export interface VisitSurveyState {
  survey: Survey | null;
  response: SurveyResponse | null;
}

const LATEST = { sort: 'created_at', order: 'DESC' } as const;

/** What a representative does in a store besides being there: a photo and the survey for stores of its kind. */
@Injectable({ providedIn: 'root' })
export class StoreCheckService {
  private readonly attachments = inject(VisitAttachmentService);
  private readonly responses = inject(StoreSurveyResponseService);
  private readonly stores = inject(AccountStoreService);
  private readonly surveys = inject(StoreSurveyService);

  async findPhoto({ uuid }: Pick<Visit, 'uuid'>): Promise<Attachment | null> {
    const query = allOf(live(), is('type_id', AttachmentType.PHOTO), is('related_model_uuid', uuid));
    const [photo] = await this.attachments.findLocalWhereP({ ...query, orderBy: LATEST, limit: 1 });
    return photo ?? null;
  }

  /** The survey that was answered, though the office may have replaced it since; without an answer the one that holds. */
  async findSurvey({ id }: Pick<Visit, 'id'>, store: Pick<Account, 'store_type_id'>): Promise<VisitSurveyState> {
    const response = id ? await this.findResponse(id) : null;
    if (response) return { response, survey: await this.surveys.findOneLocalP({ id: response.survey_id }) };
    return { response, survey: (await this.stores.getSurveyByAccount(store)) ?? null };
  }

  private async findResponse(visitId: number): Promise<SurveyResponse | null> {
    const ofVisit = [is('respondable_type', ModelClassName.VISIT), is('respondable_id', visitId)];
    // A survey that was replaced before the device's first sync never comes. What was answered stays answered.
    const isReplaced = allOf(is('survey.uuid', null), is('complete', 1));
    const isForStores = anyOf(where('survey.sfa_store_types_ids', '!=', null), isReplaced);
    const query = { ...allOf(live(), ...ofVisit, isForStores), orderBy: LATEST };
    const given = await this.responses.findLocalWhereP(query, [related('surveys', 'survey', 'survey_id')]);
    return given.find(({ complete }) => complete) ?? given[0] ?? null;
  }
}
