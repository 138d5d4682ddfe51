/*
 * Lists the open work of active campaigns by joining targets to their campaign, account, visits
 * and calendar events, so one target can fill several lines. The query settings feed the list that
 * the base class loads, and prepareRows then drops completed visits and gives the lines distinct
 * keys. From a line the user can open the account, campaign or visit, or plan a visit, which
 * stores the target's new status and tells the parent.
 */
import { Component, effect, inject, input, output, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { IonBadge } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { eventDay } from '../../core/event-day';
import { oneAtATime } from '../../core/one-at-a-time';
import { CampaignStatus, type CampaignTarget, CampaignTargetStatus } from '../../data/entities/surveys';
import { VisitStatus } from '../../data/entities/visits';
import { allOf, is, live, where } from '../../data/sql/rules';
import { AccountService } from '../../services/accounts/account.service';
import { related } from '../../services/common/joins';
import { CampaignTargetService } from '../../services/surveys/campaign-target.service';
import { CampaignService } from '../../services/surveys/campaign.service';
import { recordParams } from '../../ui/base/record-param';
import { SearchListBase } from '../../ui/base/search-list-base';
import { CardComponent } from '../../ui/card/card.component';
import { ListRowsComponent } from '../../ui/list/list-rows.component';
import type { ListColumn } from '../../ui/list/list-source';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';

/** A target as often as its account has visits for the campaign, each line with a key of its own. */
type ActivityLine = CampaignTarget & { target_uuid: string } & Partial<
    Record<
      | 'account_name'
      | `campaign_${'name' | 'start_date' | 'end_date'}`
      | `calendar_event_${'uuid' | 'subject' | 'start' | 'end'}`
      | 'visit_uuid',
      string | null
    >
  > & { visit_status_id?: number | null };

const HEADERS = 'dashboard.widgets.campaignActivities.headers.';

/** Accounts that active campaigns are for, and how far the visits to them are. */
@Component({
  selector: 'app-campaign-activities',
  imports: [CardComponent, DateFormatPipe, IonBadge, ListRowsComponent, TranslatePipe],
  templateUrl: './campaign-activities.component.html',
  styleUrl: './campaign-activities.component.css',
})
export class CampaignActivitiesComponent extends SearchListBase<CampaignTarget, ActivityLine> {
  /** A new time reads the list anew. */
  readonly at = input.required<Date>();
  readonly planned = output();
  readonly format = 'YYYY-MM-DD';
  readonly columns: ListColumn<ActivityLine>[] = [
    { title: `${HEADERS}accountName`, value: 'account_name' },
    { title: `${HEADERS}campaign`, value: 'campaign_name' },
    { title: `${HEADERS}openVisitActivities`, value: 'status_id' },
    { title: `${HEADERS}plannedVisits`, value: 'visit_uuid' },
  ];

  protected readonly dataSetService = inject(CampaignTargetService);
  protected override readonly repeatsRecords = true;
  private readonly accounts = inject(AccountService);
  private readonly campaigns = inject(CampaignService);
  private readonly router = inject(Router);

  /**
   * Leaves out an end that is missing, so a line without an event gives an empty string. An event
   * from 23:30 to 00:30 UTC reads '2024-03-05 - 2024-03-05' in Amsterdam.
   */
  protected visitDays({ calendar_event_start: start, calendar_event_end: end }: ActivityLine): string {
    return [start && eventDay(start, end), end && eventDay(end, start)].filter(day => day).join(' - ');
  }

  override dataSetLimit = 15;
  /**
   * Names such as campaign.status_id and visit.uuid use the aliases set in relations, so renaming
   * one there breaks the query here. The sort ends in visit.uuid because the target's id alone
   * does not order lines of the same target.
   */
  override whereQuery = {
    ...allOf(
      live(),
      where('status_id', '!=', CampaignTargetStatus.COMPLETED),
      is('campaign.status_id', CampaignStatus.ACTIVE),
    ),
    orderBy: { sort: 'campaign.start_date, id, visit.uuid' },
  };
  /**
   * Alias and column together make the line's field names: 'visit' with 'status_id' becomes
   * visit_status_id, which prepareRows reads. Calendar events join on visit.uuid and so come after
   * the visits. The visit's conditions belong to the join, not to whereQuery, so a target without
   * a matching visit still gets its line.
   */
  override relations = [
    { ...related('campaigns', 'campaign', 'campaign_id'), columns: ['name', 'start_date', 'end_date'] },
    { ...related('accounts', 'account', 'targetable_id'), columns: ['name'] },
    {
      ...{ table: 'visits', alias: 'visit', property: 'account_id', joinProperty: 'targetable_id' },
      onExtraQuery: 'visit.deleted_at IS NULL AND visit.primary_campaign_id = campaign_target.campaign_id',
      columns: ['uuid', 'status_id'],
    },
    {
      ...{ table: 'calendar_events', alias: 'calendar_event', property: 'eventable_uuid', joinProperty: 'visit.uuid' },
      columns: ['uuid', 'subject', 'start', 'end'],
    },
  ];

  constructor() {
    super();
    // The effect first runs once the required input has a value; reading at() in the constructor
    // itself would throw. untracked keeps signals that reload reads from becoming triggers too.
    effect(() => {
      this.at();
      untracked(() => void this.reload());
    });
  }

  async navigateToAccount(id: number): Promise<void> {
    const account = await this.accounts.findOneLocalP({ id });
    if (account) await this.router.navigate(['/accounts/detail'], { queryParams: recordParams('account', account) });
  }

  async navigateToCampaign(id: number): Promise<void> {
    const campaign = await this.campaigns.findOneLocalP({ id });
    if (!campaign) return;
    await this.router.navigate(['/campaigns/detail'], { queryParams: recordParams('campaign', campaign) });
  }

  async navigateToVisit(uuid?: string | null): Promise<void> {
    if (uuid) await this.router.navigate(['/activities/visit-detail', uuid]);
  }

  /** The dialog's code comes with the first tap. */
  readonly planVisit = oneAtATime(async (line: ActivityLine) => {
    if (!line.hasOpenVisitActivities) return;
    const { NewVisitModal } = await import('../../crm/activities/new-visit.modal');
    const inputs = { accountId: line.account_id, campaignId: line.campaign_id };
    const answer = await this.overlays.open(NewVisitModal, inputs);
    if (!answer?.createSucceed) return;
    // The line's uuid is a composite key by now, so the write needs target_uuid to find the
    // record. The parent is told after the write has succeeded.
    await this.dataSetService.updateLocal(line.target_uuid, { status_id: CampaignTargetStatus.PLANNED });
    this.planned.emit();
  });

  /**
   * A target without a visit has no visit status and passes the filter; one whose visits are all
   * completed leaves no line.
   */
  protected override prepareRows(rows: ActivityLine[]): ActivityLine[] {
    return rows
      .filter(({ visit_status_id }) => visit_status_id !== VisitStatus.COMPLETED)
      .map(line => {
        // Missing parts join as empty strings: 't1' without a visit becomes 't1,,' and 't2' with
        // visit v5 and event e becomes 't2,v5,e'. This may run once per row, since a second pass
        // would store the composite key as target_uuid.
        const { uuid, visit_uuid, calendar_event_uuid } = line;
        return Object.assign(line, { target_uuid: uuid, uuid: [uuid, visit_uuid, calendar_event_uuid].join() });
      });
  }
}
