import { inject, Injectable } from '@angular/core';
import dayjs from 'dayjs';
import { DATE_FORMAT } from '../../core/dates';
import type { Account } from '../../data/entities/accounts';
import type { Survey, SurveyResponse } from '../../data/entities/surveys';
import { type Attachment, AttachmentType } from '../../data/entities/tasks';
import type { Visit } from '../../data/entities/visits';
import { allOf, among, anyOf, is, live, where } from '../../data/sql/rules';
import { AccountStoreService } from '../../services/accounts/account-store.service';
import { VisitAttachmentService } from '../../services/attachments/visit-attachment.service';
import { ModelClassName } from '../../services/common/model-classes';
import { StoreSurveyResponseService } from '../../services/surveys/store-survey-response.service';
import type { VisitWithEvent } from '../../services/visits/event-window';
import { StoreVisitService } from '../../services/visits/store-visit.service';

const NO_CHECKOUT = '0000-00-00 00:00:00';

const PHOTOS = [live(), is('type_id', AttachmentType.PHOTO)];

/** What a representative does in a store besides being there: a photo and the survey for stores of its kind. */
@Injectable({ providedIn: 'root' })
export class StoreCheckService {
  private readonly attachments = inject(VisitAttachmentService);
  private readonly responses = inject(StoreSurveyResponseService);
  private readonly stores = inject(AccountStoreService);
  private readonly visits = inject(StoreVisitService);

  async findPhoto({ uuid }: Pick<Visit, 'uuid'>): Promise<Attachment | null> {
    const query = allOf(...PHOTOS, is('related_model_uuid', uuid));
    const orderBy = { sort: 'created_at', order: 'DESC' } as const;
    const [photo] = await this.attachments.findLocalWhereP({ ...query, orderBy, limit: 1 });
    return photo ?? null;
  }

  /** A visit that the server does not know yet has no response. */
  async findResponse({ id }: Pick<Visit, 'id'>, survey: Survey | null): Promise<SurveyResponse | null> {
    if (!id || !survey) return null;
    const ofVisit = { respondable_type: ModelClassName.VISIT, respondable_id: id };
    return this.responses.findOneLocalP({ survey_id: survey.id, ...ofVisit, deleted_at: null });
  }

  async findSurvey(store: Account): Promise<Survey | null> {
    return (await this.stores.getSurveyByAccount(store)) ?? null;
  }

  /** Visits of the last week where only the check-out was forgotten. */
  async findLeftOpen(today: string): Promise<VisitWithEvent[]> {
    const first = dayjs(today).subtract(1, 'week').format(DATE_FORMAT);
    const open = await this.visits.findPlannedWhere(
      allOf(
        live(),
        where('visit_plan_uuid', '!=', null),
        where('calendar_event.start', '>=', `${first} 12:00:00`),
        where('calendar_event.start', '<=', `${today} 12:00:00`),
        anyOf(is('checkout_datetime', null), is('checkout_datetime', NO_CHECKOUT)),
      ),
      { sort: 'calendar_event.start', order: 'ASC' },
    );
    const uuids = open.map(({ uuid }) => uuid);
    const photos = await this.attachments.findLocalWhereP(allOf(...PHOTOS, among('related_model_uuid', uuids)));
    const withPhoto = new Set(photos.map(({ related_model_uuid }) => related_model_uuid));
    const checked = open.filter(({ uuid }) => withPhoto.has(uuid));
    const areComplete = await Promise.all(checked.map(visit => this.hasCompleteSurvey(visit)));
    return checked.filter((_, at) => areComplete[at]);
  }

  private async hasCompleteSurvey(visit: Visit): Promise<boolean> {
    const store = await this.stores.findOneLocalP({ id: visit.account_id, deleted_at: null });
    const survey = store && (await this.findSurvey(store));
    return (await this.findResponse(visit, survey))?.complete === 1;
  }
}
