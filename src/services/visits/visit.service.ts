import { Injectable, inject } from '@angular/core';
import dayjs, { type ConfigType } from 'dayjs';
import { firstValueFrom, type Observable } from 'rxjs';
import { addressBelow } from '../../core/address';
import { DATE_FORMAT, formatUtc, parseUtc, utcToday } from '../../core/dates';
import { isNetworkFailure } from '../../core/failure';
import { serializeError } from '../../core/serialize-error';
import { streamOf } from '../../core/streams';
import type { StandardListItem } from '../../data/entities/system';
import {
  Attendee,
  CalendarEvent,
  NOT_YET,
  Visit,
  type VisitCampaign,
  VisitPlanApprovalStatus,
  VisitStatus,
  type VisitSurvey,
} from '../../data/entities/visits';
import { toEntity } from '../../data/entity-copy';
import { idListText, parseIdList } from '../../data/id-list';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import type { LeftJoinSpec, RuleGroup } from '../../data/sql/rule-query';
import { allOf, among, anyOf, is, live, where } from '../../data/sql/rules';
import { hideMissing } from '../../sync/deletion-check';
import { inTime } from '../../sync/in-time';
import { RemoteModelService } from '../../sync/remote-model.service';
import { all, equal, from, isIn } from '../../sync/remote-queries';
import type { Row } from '../../sync/remote-resource';
import { deleteDependants } from '../common/cascade';
import { uniqueBy } from '../common/included';
import { calendarEvent, liveAccount, mainContact, related, stdList } from '../common/joins';
import { ModelClassName } from '../common/model-classes';
import { StdListService } from '../standard-lists/std-list.service';
import { AppName, AppStateService } from '../users/app-state.service';
import { UserService } from '../users/user.service';
import { isOnDays, isWithin, startBounds, startsNear, type VisitWithEvent } from './event-window';
import type { AgendaQuery, AvailableSurveys, NewRemoteVisit } from './visit-types';
import { visitRelations } from './visit-relations';
import { VisitRelationsService } from './visit-relations.service';
import { VisitCampaignService } from './visit-campaign.service';
import { VisitSurveyService } from './visit-survey.service';

/** Milliseconds for the server to make a visit, and to tell whether it has. */
const CREATION_LIMIT = 30_000;

/** Lists of whole months read only what they show. */
const eventOfList: LeftJoinSpec = {
  ...calendarEvent,
  columns: ['uuid', 'subject', 'start', 'end', 'is_all_day_event'],
};

const joinsOfDay: LeftJoinSpec[] = [
  eventOfList,
  {
    ...liveAccount(),
    columns: ['uuid', 'name', 'ocf_account_type_3_id', 'external_id', 'sap_id', 'primary_address'],
  },
  { ...mainContact(), columns: ['full_name', 'phone'] },
  {
    ...stdList('specifier_local_segmentation_three', 'account.specifier_local_segmentation_three_id'),
    columns: ['i18n_key'],
  },
];

const BEGUN = [VisitStatus.IN_PROGRESS, VisitStatus.COMPLETED];

/** A month has hundreds of visits and shows no more of them than their titles and days. */
const agenda: Record<'day' | 'month', { joins: LeftJoinSpec[]; columns?: string[] }> = {
  day: { joins: joinsOfDay },
  month: { joins: [eventOfList], columns: ['uuid'] },
};

/** What the page of a visit shows beside its own columns. */
export const visitJoins: LeftJoinSpec[] = [
  related('accounts', 'account', 'account_id'),
  related('projects', 'project', 'project_id'),
  calendarEvent,
  related('campaigns', 'campaign', 'primary_campaign_id'),
  stdList('status', 'status_id'),
];

/** The user's calls on accounts. Uploads those outside visit plans. */
@Injectable({ providedIn: 'root' })
export class VisitService extends RemoteModelService<Visit> {
  readonly modelType = Visit;
  readonly tableAlias = 'visit';
  readonly modelApiPath = 'visits';
  override readonly modelStorageKey: string = 'visits';
  override readonly apiIncludes: string[] = [
    'calendarEvent',
    'primaryCampaign',
    'distributionSurveys',
    'pricingSurveys',
  ];
  override readonly copyBackFields = ['id', 'visit_plan_id'];
  readonly appends = [
    'subject_value',
    'has_attachments',
    'has_surveys',
    'duration',
    'start_calculated',
    'is_recurring',
    'attendees_list',
  ];

  /** The request for a new visit to which no answer came. */
  private unanswered?: { request: string; answer: Promise<Row> };

  private readonly appState = inject(AppStateService);
  private readonly users = inject(UserService);
  private readonly stdLists = inject(StdListService);
  private readonly relations = inject(VisitRelationsService);
  private readonly visitCampaigns = inject(VisitCampaignService);
  private readonly visitSurveys = inject(VisitSurveyService);

  // Synchronisation

  /** Always the whole window: an event that moves changes its visit's place without changing the visit. */
  override async getRemoteParams(_since: string): Promise<RemoteFindParams> {
    const start = formatUtc(parseUtc(utcToday()).startOf('month').subtract(3, 'month'));
    return {
      limit: 500,
      include: this.apiIncludes,
      appends: this.appends,
      query: all(
        { ...from('calendarEvent.start', start), input: 'text' },
        isIn('owner_id', 'integer', await this.findOwners()),
      ),
    };
  }

  override async getLocalRules(): Promise<RuleGroup> {
    return allOf(is('visit_plan_uuid', null));
  }

  override async syncIncludesP(data: OneOrMany<Writable<Visit>>): Promise<OneOrMany<Visit>> {
    await this.relations.store(visitRelations(asList(data)));
    return data as OneOrMany<Visit>;
  }

  /**
   * Creates the visit on the server, which also makes its calendar event, and stores the answer. When no answer came to the
   * same request before, the server may have the visit already, or still be making it.
   */
  createRemoteVisit(payload: NewRemoteVisit): Observable<Row> {
    const include = 'attendees.attendable,primaryCampaign,surveys.questions,account.campaigns';
    const request = JSON.stringify(payload);
    const url = `${this.getEndpointUrl()}/upsert?include=${include}`;
    const ask = <T>(answer: Promise<T>) => inTime(answer, CREATION_LIMIT, url);
    const send = async () => {
      const answer = this.readRow(headers => this.httpNative.post(url, payload, headers));
      this.unanswered = { request, answer };
      try {
        return await ask(answer);
      } catch (error) {
        if (!isNetworkFailure(error)) this.unanswered = undefined;
        throw error;
      }
    };
    const find = () => this.findCreated(payload, include);
    const findMade = async (answer: Promise<Row>) => (await ask(find())) ?? (await ask(answer.catch(find)));
    const create = async () => {
      const made = this.unanswered?.request === request ? await findMade(this.unanswered.answer) : undefined;
      const visit = made ?? (await send());
      this.unanswered = undefined;
      void this.logger.info(`Visit remote and local created: ${visit.uuid}`);
      // The server has the visit: a second try would make another one. The next sync brings what is not stored here.
      await this.storeFromServer([visit], { guarded: false }).catch((error: unknown) =>
        this.slog('error', { uuid: visit.uuid, error: serializeError(error) }, 'The new visit was not stored.'),
      );
      return visit;
    };
    return streamOf(create());
  }

  private async findCreated(
    { owner_id, account_id, start }: NewRemoteVisit,
    include: string,
  ): Promise<Row | undefined> {
    const account = account_id ? [equal('account_id', 'integer', account_id)] : [];
    const query = all(equal('owner_id', 'integer', owner_id), equal('calendarEvent.start', 'date', start), ...account);
    const found = await this.findRemoteP({ include: ['calendarEvent', ...include.split(',')], query });
    return found.at(-1);
  }

  /** Makes the server's visits of a plan equal to the local ones. Answers all that either side had. */
  async updateVisistsAndRelated(
    visitPlanUuid: string,
    removedFields: string[],
  ): Promise<{ allUuids: string[]; allIds: number[] }> {
    const remoteQuery = { limit: 1000, query: all(equal('visit_plan_uuid', 'integer', visitPlanUuid)) };
    const localQuery = allOf(is('visit_plan_uuid', visitPlanUuid));
    const found = [...(await this.findLocalWhereP(localQuery)), ...(await this.findRemoteP(remoteQuery))] as Visit[];
    const toText = (ids: unknown) => idListText(ids) || '[]';
    await this.compareLocalAndRemoteModels(removedFields, [['activity_type_ids', toText]], remoteQuery, localQuery);
    // New visits have got their ids, and perhaps other uuids, from the server.
    const both = [...found, ...(await this.findLocalWhereP(localQuery))];
    return {
      allUuids: [...new Set(both.map(({ uuid }) => uuid))],
      allIds: [...new Set(both.map(({ id }) => id).filter(id => id !== null))],
    };
  }

  /** What the server offers to be answered in this visit; without a connection nothing. */
  async findSurveysByVisit({ uuid }: Pick<Visit, 'uuid'>): Promise<AvailableSurveys[]> {
    const url = addressBelow(this.getEndpointUrl(), 'available-surveys', uuid);
    try {
      const groups = await this.read<AvailableSurveys[]>(headers => this.httpNative.get(url, {}, headers));
      return groups || [];
    } catch {
      return [];
    }
  }

  // Writing

  /** The calendar events and attendees go with their visits. */
  override async deleteP(data?: OneOrMany<Writable<Visit>>): Promise<Visit[]> {
    const visits = asList(data ?? []) as Visit[];
    if (!visits.length) return [];
    await super.deleteP(visits);
    const uuids = visits.map(({ uuid }) => uuid);
    const ids = visits.map(({ id }) => id);
    const only = { targetable_type: ModelClassName.VISIT };
    await deleteDependants(this.databaseService, { type: CalendarEvent, column: 'eventable_uuid', values: uuids });
    await deleteDependants(this.databaseService, { type: Attendee, column: 'targetable_uuid', values: uuids, only });
    await deleteDependants(this.databaseService, { type: Attendee, column: 'targetable_id', values: ids, only });
    return visits;
  }

  upsertVisitCampaignsLocalP(pairs: Pick<VisitCampaign, 'visit_id' | 'campaign_id'>[]): Promise<VisitCampaign[]> {
    return this.visitCampaigns.upsertLocalP(pairs);
  }

  /**
   * Visits that were taken out of a plan before it was submitted, and those of deleted plans. Nothing else tells this
   * device of them, and submitting or approving the plan here would bring them back.
   */
  async hideRemovedFromPlans(): Promise<void> {
    const drafts = await this.findLocalWhereP(
      allOf(live(), where('id', '!=', null), where('visit_plan_id', '!=', null), is('status_id', VisitStatus.DRAFT)),
    );
    const plans = [...new Set(drafts.map(({ visit_plan_id }) => visit_plan_id))];
    await hideMissing(this, drafts, all(isIn('visit_plan_id', 'integer', plans)), 'id');
  }

  /** Drafts whose plan was approved are planned visits. Answers them, or null when there are none. */
  async updateIncorrectDraftVisitsStatus(
    store = (rows: Writable<Visit>[]): Promise<Visit[]> => this.upsertLocalP(rows),
  ): Promise<Visit[] | null> {
    const query = allOf(
      live(),
      is('status_id', VisitStatus.DRAFT),
      is('visit_plan.approval_status_id', VisitPlanApprovalStatus.APPROVED),
    );
    const drafts = await this.findLocalWhereP(query, [related('visit_plans', 'visit_plan', 'visit_plan_id')]);
    if (!drafts.length) return null;
    await store(drafts.map(({ uuid }) => ({ uuid, status_id: VisitStatus.PLANNED })));
    return drafts;
  }

  /** Who checks in somewhere has left where he checked in before today. */
  async completePreviousCheckedInVisits(
    checkoutTime: string,
    visitId: number | null,
    store = (rows: Writable<Visit>[]): Promise<Visit[]> => this.upsertLocalP(rows),
  ): Promise<Visit[]> {
    const user = await this.getAuthenticatedUserP();
    const today = dayjs(Date.now());
    const query = allOf(
      live(),
      // Made on the device, they may have no server id yet; the visit just checked in may have got its own meanwhile.
      anyOf(is('id', null), where('id', '!=', visitId)),
      where('checkin_datetime', '!=', checkoutTime),
      is('status_id', VisitStatus.IN_PROGRESS),
      is('owner_id', user?.id),
      where('checkin_datetime', '>=', formatUtc(today.startOf('day'))),
      where('checkin_datetime', '<=', formatUtc(today.endOf('day'))),
    );
    const visits = await this.findLocalWhereP(query);
    const left = { checked_out_automatically: 1, checkout_datetime: checkoutTime };
    // The first check-out stays when the visit was opened again.
    const completed = visits.map(({ uuid, is_checkout_done }) => ({
      uuid,
      status_id: VisitStatus.COMPLETED,
      ...(is_checkout_done ? {} : left),
    }));
    await store(completed);
    return visits.map((visit, at) => Object.assign(visit, completed[at]));
  }

  // Queries

  /** The visits of a period with what a calendar shows of them. */
  getVisitSchedule(start: ConfigType, end: ConfigType): Observable<VisitWithEvent[]> {
    return streamOf(this.findSchedule(start, end));
  }

  getVisitsByMonth(date: ConfigType): Observable<VisitWithEvent[]> {
    return this.getVisitSchedule(dayjs(date).startOf('month'), dayjs(date).endOf('month'));
  }

  findOneByUuid(uuid: string): Observable<Visit | null> {
    return streamOf(this.findOneLocalP({ uuid }, visitJoins));
  }

  /**
   * The user's visits outside plans and those of his approved plans, also where they were moved to another month. One that
   * he has begun stays his when a colleague takes over its plan, and one that he takes over stays in the colleague's plan.
   */
  async findSfaPeriodhAgenda({ date, period = 'day', user }: AgendaQuery): Promise<VisitWithEvent[]> {
    const owner = user ?? (await this.getAuthenticatedUserP());
    const [first, last] = [dayjs(date).startOf(period), dayjs(date).endOf(period)].map(day => day.format(DATE_FORMAT));
    const { own, approved } = await this.findPlans(owner?.id);
    // Its plan may not be on this device. Until that is approved its visits are drafts.
    const takenOver = allOf(is('status_id', VisitStatus.PLANNED), where('visit_plan_uuid', 'not in', own));
    const { joins, columns } = agenda[period];
    const visits = await this.findLocalWhereP(
      {
        columns,
        ...allOf(
          live(),
          is('owner_id', owner?.id),
          is('rejection_reason_id', null),
          startsNear(first, last),
          anyOf(is('visit_plan_uuid', null), among('visit_plan_uuid', approved), among('status_id', BEGUN), takenOver),
        ),
        // Planned visits last all day: their owner has put them in order.
        orderBy: { sort: 'calendar_event.start,sort_order', order: 'ASC' },
      },
      joins,
    );
    // An account with two main contacts gives its visit twice.
    return uniqueBy(visits as VisitWithEvent[], 'uuid').filter(isOnDays(first, last));
  }

  async findLatestByAccount(accountId: number): Promise<Visit | null> {
    const query = allOf(
      live(),
      is('status_id', VisitStatus.COMPLETED),
      is('account_id', accountId),
      where('checkout_datetime', 'not in', NOT_YET),
    );
    const orderBy = { sort: 'checkout_datetime', order: 'DESC' } as const;
    const [latest] = await this.findLocalWhereP({ ...query, orderBy, limit: 1 }, [calendarEvent]);
    return latest ?? null;
  }

  getSurveysByVisit(visitId: number | null): Observable<VisitSurvey[]> {
    return this.visitSurveys.getSurveysByVisit(visitId);
  }

  attachActivityTypeValues<V extends Visit>(
    visits: V[],
  ): Observable<(V & { activity_type_values: (StandardListItem | null)[] })[]> {
    const attach = async () => {
      const ids = [...new Set(visits.flatMap(({ activity_types }) => activity_types))];
      const items = await firstValueFrom(this.stdLists.findStdListByIds(ids));
      const byId = new Map(items.map(item => [Number(item.id), item]));
      const valuesOf = (visit: V) => visit.activity_types.map(id => byId.get(id) ?? null);
      return visits.map(visit => Object.assign(visit, { activity_type_values: valuesOf(visit) }));
    };
    return streamOf(attach());
  }

  getVisitActivityTypeValues(visit: Visit): Observable<(StandardListItem | null)[]> {
    return streamOf(
      firstValueFrom(this.attachActivityTypeValues([visit])).then(([{ activity_type_values: values }]) => values),
    );
  }

  /** The server keeps a list where the device stores its text. */
  protected override toBody(record: object): object {
    const body = super.toBody(record) as Partial<Visit>;
    if (body.activity_type_ids === undefined) return body;
    return { ...body, activity_type_ids: parseIdList(body.activity_type_ids) };
  }

  /** In the CRM edition managers also see the visits of those who report to them. */
  private async findOwners(): Promise<(number | null)[]> {
    const user = await this.getAuthenticatedUserP();
    const reports = this.appState.state.appInfo?.name === AppName.BRC ? await this.users.getMinionList(user) : [];
    return [user?.id ?? null, ...reports.map(({ id }) => id)];
  }

  /** Led by the events, whose index by time leaves out all other months. */
  private async findSchedule(start: ConfigType, end: ConfigType): Promise<VisitWithEvent[]> {
    const rows: VisitWithEvent[] = await this.connection.query(
      `SELECT visit.uuid, visit.id, visit.owner_id, visit.status_id, visit.location,
         event.subject AS calendar_event_subject, event."start" AS calendar_event_start,
         event."end" AS calendar_event_end, event.is_all_day_event AS calendar_event_is_all_day_event
       FROM calendar_events event CROSS JOIN visits visit ON visit.uuid = event.eventable_uuid
       WHERE event."start" >= ? AND event."start" < ? AND event.deleted_at IS NULL AND visit.deleted_at IS NULL`,
      startBounds(start, end),
    );
    return rows.filter(isWithin(start, end)).map(row => toEntity(Visit, row) as VisitWithEvent);
  }

  private async findPlans(ownerId?: number | null): Promise<Record<'own' | 'approved', string[]>> {
    const plans: { uuid: string; counts: number }[] = await this.connection.query(
      'SELECT uuid, approval_status_id = ? AND deleted_at IS NULL AS counts FROM visit_plans WHERE owner_id = ?',
      [VisitPlanApprovalStatus.APPROVED, ownerId],
    );
    const approved = plans.filter(({ counts }) => counts);
    return { own: plans.map(({ uuid }) => uuid), approved: approved.map(({ uuid }) => uuid) };
  }
}
