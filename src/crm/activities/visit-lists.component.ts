/*
 * Lists what hangs on a visit: attendees, surveys, campaigns, tasks and the products of two kinds
 * of product survey. Each list is a MemoryList whose reading function takes the current visit at
 * the moment it runs. An effect reloads them all whenever the visit input changes, and adding an
 * attendee or a task reloads just the list concerned. Attendees are found by the visit's uuid, the
 * others by its server id, so those stay empty until the visit has one. The navigation methods
 * pass the visit's id on where surveys are to be answered for it.
 */
import { Component, effect, inject, input, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { shownTime } from '../../core/dates';
import type { DistributionSurveyItem, PricingSurveyItem } from '../../data/entities/surveys';
import type { Attendee, Visit, VisitCampaign, VisitSurvey } from '../../data/entities/visits';
import type { LocalModelService } from '../../data/local-model.service';
import { allOf, is, live } from '../../data/sql/rules';
import { related } from '../../services/common/joins';
import { ModelClassName } from '../../services/common/model-classes';
import { TaskService } from '../../services/crm/task.service';
import { CampaignService } from '../../services/surveys/campaign.service';
import { DistributionSurveyItemService } from '../../services/surveys/distribution-survey-item.service';
import { PricingSurveyItemService } from '../../services/surveys/pricing-survey-item.service';
import { AttendeeService } from '../../services/visits/attendee.service';
import { VisitCampaignService } from '../../services/visits/visit-campaign.service';
import { VisitSurveyService } from '../../services/visits/visit-survey.service';
import { recordParams } from '../../ui/base/record-param';
import { RecordCardComponent } from '../../ui/card/record-card.component';
import type { ListColumn } from '../../ui/list/list-source';
import { MemoryList } from '../../ui/list/memory-list';
import { Overlays } from '../../ui/overlay/overlays.service';
import { NewTaskPage } from '../../visits/new-task/new-task.page';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { type ListedTask, taskColumns } from '../tasks/task-columns';
import { VisitAttendeeModal } from './visit-attendee.modal';

/**
 * These types add the columns that the queries join to the row itself, named by the joined record
 * and its column.
 */
type ListedAttendee = Attendee & { user_fullname?: string };
type ListedSurvey = VisitSurvey & { survey_uuid: string; survey_title: string };
/**
 * The row is only the link between visit and campaign; the campaign's own values come as
 * campaign_uuid, campaign_name and so on.
 */
type ListedCampaign = VisitCampaign & Record<`campaign_${'uuid' | 'name' | 'start_date' | 'end_date'}`, string>;
type ListedProduct<Item> = Item & { product_name?: string };
/**
 * The time belongs to the survey, not to the product row, hence the long prefix; findProducts asks
 * for it in its first join.
 */
type Stocked = ListedProduct<DistributionSurveyItem> & { distribution_survey_taken_datetime?: string };
type Priced = ListedProduct<PricingSurveyItem> & { pricing_survey_taken_datetime?: string };

/** What belongs to a visit, each kind in a card of its own. */
@Component({
  selector: 'app-visit-lists',
  imports: [DateFormatPipe, RecordCardComponent, TranslatePipe],
  templateUrl: './visit-lists.component.html',
  styles: `
    :host {
      display: contents;
    }

    div {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 300px), 1fr));
      align-items: start;
      gap: var(--app-space-4);
    }
  `,
})
export class VisitListsComponent {
  /**
   * Being required, it cannot be read while the fields are set up. The lists therefore get
   * functions that read it later.
   */
  readonly visit = input.required<Visit>();

  private readonly attendeeService = inject(AttendeeService);
  private readonly campaignService = inject(CampaignService);
  private readonly overlays = inject(Overlays);
  private readonly router = inject(Router);
  private readonly stocks = inject(DistributionSurveyItemService);
  private readonly prices = inject(PricingSurveyItemService);
  private readonly taskService = inject(TaskService);
  private readonly visitCampaigns = inject(VisitCampaignService);
  private readonly visitSurveys = inject(VisitSurveyService);

  /**
   * Goes through listOf and not linked, because the uuid exists on the device from the start.
   * Attendees can thus be listed before the visit has a server id.
   */
  readonly attendees = this.listOf(({ uuid }) =>
    this.attendeeService.findLocalUserAttendeesByVisit({ visitUuid: uuid }),
  ) as MemoryList<ListedAttendee>;
  readonly surveys = this.linked<ListedSurvey>(id => firstValueFrom(this.visitSurveys.getSurveysByVisit(id)));
  readonly campaigns = this.linked<ListedCampaign>(id =>
    firstValueFrom(this.visitCampaigns.getActiveCampaignsByVisit(id)),
  );
  /**
   * The class name goes along with the id, since a task is looked up by the kind of record it
   * belongs to as well as by the number.
   */
  readonly tasks = this.linked<ListedTask>(id =>
    firstValueFrom(this.taskService.findLocalTasks(id, ModelClassName.VISIT)),
  );
  /**
   * Both product lists share findProducts and differ only in the service and the survey name that
   * they hand over.
   */
  readonly distributionSurveyItems = this.linked<Stocked>(id =>
    this.findProducts(this.stocks, 'distribution_survey', id),
  );
  readonly pricingSurveyItems = this.linked<Priced>(id => this.findProducts(this.prices, 'pricing_survey', id));

  readonly attendeeColumns: ListColumn<ListedAttendee>[] = [{ title: 'attendees.label', value: 'user_fullname' }];
  readonly surveyColumns: ListColumn<ListedSurvey>[] = [{ title: 'surveys.label', value: 'survey_title' }];
  readonly taskColumns = taskColumns;
  readonly distributionColumns: ListColumn<Stocked>[] = [
    { title: 'distributionSurveys.form.productName', value: 'product_name', width: 2 },
    { title: 'distributionSurveys.form.quantity', value: 'quantity' },
    {
      title: 'distributionSurveys.form.takenAt',
      // A survey without a time leaves the cell without a value, and shownTime is not called.
      value: ({ distribution_survey_taken_datetime: time }) => time && shownTime(time),
    },
  ];
  readonly pricingColumns: ListColumn<Priced>[] = [
    { title: 'pricingSurveys.form.productName', value: 'product_name', width: 2 },
    { title: 'pricingSurveys.form.amount', value: 'price_in_store' },
    {
      title: 'pricingSurveys.form.takenAt',
      value: ({ pricing_survey_taken_datetime: time }) => time && shownTime(time),
    },
  ];

  constructor() {
    effect(() => {
      // Read for its effect alone: this makes the visit a dependency, so a new visit runs the
      // reloads again. Without this line nothing tracked would be read here.
      this.visit();
      const lists = [this.attendees, this.surveys, this.campaigns, this.tasks];
      for (const list of [...lists, this.distributionSurveyItems, this.pricingSurveyItems]) {
        // Untracked, because signals read during a reload would otherwise become dependencies too,
        // and a list could set off the reloading of all six. The promises are not waited for, so
        // the lists load side by side.
        untracked(() => void list.reload());
      }
    });
  }

  async addAttendee(): Promise<void> {
    await this.overlays.open(VisitAttendeeModal, { visit: this.visit() });
    // Reloads whatever the modal answered, so the list is right even when it was closed without a
    // result.
    await this.attendees.reload();
  }

  async createTask(): Promise<void> {
    const task = await this.overlays.open(NewTaskPage, { visit_id: this.visit().id! });
    // Unlike the attendees, the tasks are read again only when the page hands back a task.
    if (task) await this.tasks.reload();
  }

  async navigateToCampaignDetail({ campaign_uuid }: ListedCampaign): Promise<void> {
    // The row holds just some of the campaign's columns, while the detail page is given a whole
    // record. If the campaign is not found, nothing opens.
    const campaign = await firstValueFrom(this.campaignService.getCampaignByUuid(campaign_uuid));
    if (!campaign) return;
    // The visit goes along as JSON, so an id of 30 becomes the text 30, which the campaign page
    // parses back. With it that page lets the surveys be answered.
    const queryParams = { ...recordParams('campaign', campaign), visitId: JSON.stringify(this.visit().id) };
    await this.router.navigate(['/campaigns/detail'], { queryParams });
  }

  async navigateToTaskDetail(task: ListedTask): Promise<void> {
    // The listed row serves as the record here; unlike a campaign, a task is not read again first.
    await this.router.navigate(['/tasks-detail'], { queryParams: recordParams('task', task) });
  }

  async answerSurvey({ survey_uuid }: ListedSurvey): Promise<void> {
    // The path names the survey, the visit's id, the kind of record and the title of the page it
    // came from. The campaign page builds the same path with its own title at the end, so the
    // order of the parts must stay alike in both.
    await this.router.navigate(['/surveys/survey-questions', survey_uuid, this.visit().id, 'Visit', 'visits.detail']);
  }

  /**
   * The visit is read inside the function, so each reload asks for the visit shown at that time
   * and not for the one present when the list was made. The second function gives every row the
   * same empty text.
   */
  private listOf<T extends object>(read: (visit: Visit) => Promise<object[]>): MemoryList<T> {
    return new MemoryList<T>(
      () => read(this.visit()) as Promise<T[]>,
      () => '',
    );
  }

  /** What knows the visit by its server id; before the first upload nothing does. */
  private linked<T extends object>(read: (visitId: number) => Promise<object[]>): MemoryList<T> {
    // Without an id the answer is an empty list and no query is made. With one, the reader gets a
    // number and need not check it.
    return this.listOf(async ({ id }) => (id ? read(id) : []));
  }

  /**
   * The survey name is the stem for the table, the alias and the key: distribution_survey leads to
   * distribution_surveys, joined through distribution_survey_id. A new kind of survey has to
   * follow the same naming to work here.
   */
  private findProducts<T extends DistributionSurveyItem | PricingSurveyItem>(
    items: LocalModelService<T>,
    survey: 'distribution_survey' | 'pricing_survey',
    visitId: number,
  ): Promise<T[]> {
    // The condition covers the product row and its survey alike, so a row whose survey is no
    // longer live drops out. The visit is matched on the survey, since that is where visit_id
    // stands.
    return items.findLocalWhereP(allOf(live(), live(survey), is(`${survey}.visit_id`, visitId)), [
      { ...related(`${survey}s`, survey, `${survey}_id`), columns: ['taken_datetime'] },
      { ...related('products', 'product', 'product_id'), columns: ['name'] },
    ]);
  }
}
