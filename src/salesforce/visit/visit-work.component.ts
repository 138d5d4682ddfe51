/*
 * Shows the tasks of one visit and leads to their pages. Whenever the visit input changes, its
 * surveys are loaded: from the server, else from the list already shown, else from responses begun
 * on the device. Each list passes through withoutCompleted before it is set, and a finished sync
 * repeats that step on the present list. Loads can overlap, so results are stored only if nothing
 * newer has taken their place.
 */
import { Component, effect, inject, input, signal, untracked } from '@angular/core';
import { IonIcon, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import {
  cartOutline,
  checkmarkCircle,
  chevronDown,
  chevronForward,
  chevronUp,
  clipboardOutline,
  fileTrayFullOutline,
} from 'ionicons/icons';
import { SubscriberBase } from '../../core/subscriber-base';
import type { SurveyResponse } from '../../data/entities/surveys';
import { related } from '../../services/common/joins';
import { SurveyResponseService } from '../../services/surveys/survey-response.service';
import { VisitService } from '../../services/visits/visit.service';
import { LatestLoad } from '../../ui/base/latest-load';
import { permissions } from '../../ui/permissions/permissions';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { StartOrderService } from '../start-order/start-order.service';
import { listSurveys, type OfferedSurvey, SHOWN_AT_ONCE } from './offered-surveys';
import type { VisitDetail } from './visit-detail.service';

type BegunSurvey = SurveyResponse & { survey_title: string | null; campaign_name: string | null };

/**
 * The joined columns come back under the names in BegunSurvey: title of survey as survey_title,
 * name of campaign as campaign_name.
 */
const SURVEY_AND_CAMPAIGN = [
  { ...related('surveys', 'survey', 'survey_id'), columns: ['title'] },
  { ...related('campaigns', 'campaign', 'campaign_id'), columns: ['name'] },
];

/** What there is to do in the store: products to look for, an order to take, surveys to fill in. */
@Component({
  selector: 'app-visit-work',
  imports: [DateFormatPipe, IonIcon, TranslatePipe],
  templateUrl: './visit-work.component.html',
  styleUrl: './visit-work.component.css',
})
export class VisitWorkComponent extends SubscriberBase {
  readonly visit = input.required<VisitDetail>();
  readonly surveysList = signal<OfferedSurvey[]>([]);
  readonly expandSurveys = signal(true);
  readonly may = permissions(
    'visit_execution_availability_check_tarvik_sfa_app',
    'visit_execution_order_taking_tarvik_sfa_app',
  );
  readonly icons = {
    ...{ cartOutline, checkmarkCircle, chevronDown, chevronForward, chevronUp },
    ...{ clipboardOutline, fileTrayFullOutline },
  };

  private readonly visits = inject(VisitService);
  private readonly responses = inject(SurveyResponseService);
  private readonly startOrder = inject(StartOrderService);
  private readonly navigation = inject(NavController);
  private readonly loads = new LatestLoad();

  constructor() {
    super();
    this.subscribers = [this.events.subscribe('sync:finished', () => this.validateSurveys())];
    // Reading visit() here makes it the only trigger. The load runs untracked because, for a visit
    // without an id, it reads surveysList before its first await; tracked, setting that list would
    // start the effect again.
    effect(() => {
      this.visit();
      untracked(() => void this.getRemoteSurveys());
    });
  }

  /** Without a network those that were offered before, or have been begun, can still be filled in. */
  async getRemoteSurveys(): Promise<void> {
    // Taken before the first await, so that a later call makes this one outdated. It is asked
    // again after each wait, since the visit may have changed meanwhile.
    const isNewest = this.loads.begin();
    // Answers name the visit by its id on the server.
    const found = this.visit().id ? listSurveys(await this.visits.findSurveysByVisit(this.visit())) : [];
    if (!isNewest()) return;
    const known = this.surveysList();
    // The first list that isn't empty wins. With nothing found and three surveys shown, the three
    // stay; only when both are empty are the begun ones read from the device.
    const offered = [found, known].find(({ length }) => length) ?? (await this.findBegun());
    const validated = await this.withoutCompleted(offered);
    if (!isNewest()) return;
    this.surveysList.set(validated);
    // Keeping the known list also keeps it folded or unfolded as the user left it. A list from
    // elsewhere starts unfolded only if it is short enough.
    if (offered !== known) this.expandSurveys.set(offered.length <= SHOWN_AT_ONCE);
  }

  async validateSurveys(): Promise<void> {
    const list = this.surveysList();
    const validated = await this.withoutCompleted(list);
    // A load may have set another list during the wait. The result belongs to the old one then and
    // is dropped.
    if (this.surveysList() === list) this.surveysList.set(validated);
  }

  setExpandSurveys(): void {
    this.expandSurveys.update(isExpanded => !isExpanded);
  }

  async navigateToSurvey({ id, campaignId, isAvailable }: OfferedSurvey): Promise<void> {
    if (!isAvailable) return;
    // A survey without a campaign gets 0 in the path, the same value that withoutCompleted uses
    // when it compares campaigns.
    const way = ['/sfa-quenta/visit-detail/survey-questions', id, this.visit().id, campaignId ?? 0];
    await this.navigation.navigateForward(way);
  }

  async navigateTo(task: string): Promise<void> {
    // Goes by uuid, not by id as the survey path does, so it also works for a visit that has no id
    // yet.
    await this.navigation.navigateForward(['/sfa-quenta/visit-detail', task, this.visit().uuid]);
  }

  async newOrder(): Promise<void> {
    await this.startOrder.start({ id: this.visit().account_id });
  }

  /**
   * Turns stored responses that aren't deleted into the shape of offered surveys. All start as
   * available, also the completed ones; withoutCompleted closes those afterwards.
   */
  private async findBegun(): Promise<OfferedSurvey[]> {
    const about = { respondable_id: this.visit().id, deleted_at: null };
    const begun = this.visit().id ? await this.responses.findLocalP(about, SURVEY_AND_CAMPAIGN) : [];
    return (begun as BegunSurvey[]).map(({ survey_id, survey_title, campaign_id, campaign_name }) => ({
      ...{ id: survey_id!, title: survey_title, campaignId: campaign_id, campaignName: campaign_name },
      isAvailable: true,
    }));
  }

  /** What was completed on this device counts before the server knows of it. */
  private async withoutCompleted(surveys: OfferedSurvey[]): Promise<OfferedSurvey[]> {
    // One query fetches the completed responses of the visit, and all surveys are then compared
    // with them in memory.
    const completed = await this.responses.findLocalP({ respondable_id: this.visit().id, complete: 1 });
    // Survey and campaign must both match, with null and 0 both meaning no campaign. A response
    // for survey 1 in campaign 4 closes that pair but leaves survey 1 in campaign 5 open.
    const isDone = ({ id, campaignId }: OfferedSurvey) =>
      completed.some(({ survey_id, campaign_id }) => survey_id === id && (campaign_id ?? 0) === (campaignId ?? 0));
    // Makes new objects and can only close a survey, never reopen one: what came in as unavailable
    // stays so, whatever the device has stored.
    return surveys.map(survey => ({ ...survey, isAvailable: survey.isAvailable && !isDone(survey) }));
  }
}
