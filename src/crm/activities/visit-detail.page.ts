/*
 * Shows one visit with its calendar event and lets both be edited. Reading fetches the visit first
 * and then its event, which waits in storedEvent until show builds the event draft, the time and
 * the activity types. These three live outside the visit draft, so the overridden hooks bring them
 * into the page's editing and saving. Check-in, check-out and reopening go through takeStep, which
 * puts the changes from the steps service into the draft, or loads the visit again when there are
 * none.
 */
import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonBadge, IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { locationOutline, openOutline, timeOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../core/environment';
import { CalendarEvent, type Visit, VisitStatus } from '../../data/entities/visits';
import { LinkOpener } from '../../platform/link-opener';
import { AccountService } from '../../services/accounts/account.service';
import { ModelClassName } from '../../services/common/model-classes';
import { CalendarEventService } from '../../services/visits/calendar-event.service';
import { visitJoins, VisitService } from '../../services/visits/visit.service';
import { EditPageBase } from '../../ui/base/edit-page-base';
import { RecordDraft } from '../../ui/base/record-draft';
import { recordParams } from '../../ui/base/record-param';
import { CardComponent } from '../../ui/card/card.component';
import { FieldCardComponent } from '../../ui/card/field-card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { DateTimeFieldComponent } from '../../ui/form/date-time-field.component';
import { EditButtonComponent } from '../../ui/form/edit-button.component';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { StdListSelectComponent } from '../../ui/form/std-list-select.component';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { permissions } from '../../ui/permissions/permissions';
import { stepError } from '../../visits/visit/visit-steps';
import { campaignFields } from '../campaigns/campaign-fields';
import { VisitCheckoutModal } from './visit-checkout.modal';
import { VisitListsComponent } from './visit-lists.component';
import { getVisitStatusColor } from './visit-states';
import { type StepChanges, VisitStepsService } from './visit-steps.service';
import { storedTime, type VisitTime, visitTime, withStart } from './visit-time';

/**
 * Joined columns stand beside the visit's own under a prefix, for example account_name or
 * campaign_start_date. Each may be absent or null, so whoever reads them has to allow for both.
 */
type ShownVisit = Visit &
  Partial<
    Record<
      | `account_${'uuid' | 'name' | 'primary_address_lat' | 'primary_address_lon'}`
      | `campaign_${'uuid' | 'name' | 'description' | 'start_date' | 'end_date' | 'objective' | 'conclusion'}`
      | 'status_i18n_key',
      string | null
    >
  >;

/** One visit: shown, edited, checked in and out. */
@Component({
  selector: 'page-visit-detail',
  imports: [
    CardComponent,
    DateTimeFieldComponent,
    EditButtonComponent,
    FieldCardComponent,
    FormModeDirective,
    IonBadge,
    IonButton,
    IonIcon,
    NoticeComponent,
    RecordPageComponent,
    ShownValueComponent,
    StdListSelectComponent,
    TextFieldComponent,
    TranslatePipe,
    VisitListsComponent,
  ],
  templateUrl: './visit-detail.page.html',
  styleUrl: './visit-detail.page.css',
})
export class VisitDetailPage extends EditPageBase<ShownVisit> {
  protected readonly dataSetService = inject(VisitService);
  protected override readonly source = { path: 'uuid', joins: visitJoins };
  protected readonly messages = { invalid: '', saved: 'visits.message.info.editedLocalSucceed' };

  protected override readonly followed: (keyof ShownVisit)[] = ['status_id', 'status_i18n_key'];

  readonly status = VisitStatus;
  readonly colorOf = getVisitStatusColor;
  readonly icons = { now: timeOutline, open: openOutline, place: locationOutline };
  readonly may = permissions('visit_planning_management_brisco_app', 'visit_plan_approval_brisco_app');
  /**
   * The event has a draft of its own. This empty one only holds the place until show sets one that
   * is linked to the visit.
   */
  readonly event = signal(new RecordDraft(new CalendarEvent()));
  /**
   * Holds times with the device's offset, not the event's stored texts; saveRelated turns them
   * back.
   */
  readonly time = signal<VisitTime>({ start: null, end: null });
  readonly selectedActivityTypes = signal<number | number[] | null | undefined>([]);
  readonly campaignFields = campaignFields<ShownVisit>('campaign_');

  private readonly accounts = inject(AccountService);
  private readonly calendarEvents = inject(CalendarEventService);
  private readonly links = inject(LinkOpener);
  private readonly router = inject(Router);
  private readonly steps = inject(VisitStepsService);
  /**
   * Filled by readRecord and taken up by show. Null means that there is no visit or that it has no
   * event yet.
   */
  private storedEvent: CalendarEvent | null = null;

  /** Whoever approves visit plans does no visits himself. */
  isVisitPlanUser(): boolean {
    // One of the two permissions alone is not enough; both must be held.
    return Object.values(this.may()).every(held => held);
  }

  /**
   * A latitude of 48.1 and a longitude of 11.5 give "48.1, 11.5". When either is missing the text
   * is empty, never half a position.
   */
  coordinates({ account_primary_address_lat: lat, account_primary_address_lon: lon }: ShownVisit): string {
    return lat && lon ? `${lat}, ${lon}` : '';
  }

  async checkin(): Promise<void> {
    await this.takeStep('visit-checkin', visit => this.steps.checkIn(visit));
  }

  /** A sync may have brought what others have noted. */
  async checkout(): Promise<void> {
    await this.load();
    // The draft itself is handed over, not just its record, because checking out saves the notes
    // through it. takeStep runs this callback only after it has found a draft.
    await this.takeStep('visit-checkout', () => this.overlays.open(VisitCheckoutModal, { visit: this.draft()! }));
  }

  async confirmReopen(): Promise<void> {
    // Reopening empties the stored notes, so nothing is touched before the user agrees.
    if (!(await this.utility.confirm('visits.message.dialog.reopenVisit'))) return;
    await this.takeStep('visit-reopen', visit => this.steps.reopen(visit));
  }

  setDateTime(): void {
    // Both ends come from one reading of the clock and so lie exactly an hour apart: 10:20 gives
    // 10:20 to 11:20.
    const now = dayjs();
    this.time.set({ start: now.format(), end: now.add(1, 'hour').format() });
  }

  /**
   * The end moves only when it has to. With an end at 14:00, a start at 13:00 leaves it alone,
   * while a start at 15:00 moves it to 16:00.
   */
  timeCheck(start: string): void {
    this.time.update(time => withStart(time, start));
  }

  setEnd(end: string): void {
    this.time.update(time => ({ ...time, end }));
  }

  async navigateToAccount({ account_uuid }: ShownVisit): Promise<void> {
    // The detail page gets the account through its query parameters, so the record is read first.
    // Without an account, or when it is not found, the page stays where it is.
    const account = account_uuid && (await firstValueFrom(this.accounts.getAccountByUuid(account_uuid)));
    if (account) await this.router.navigate(['/accounts/detail'], { queryParams: recordParams('account', account) });
  }

  async openCRMAccountPage({ account_uuid }: ShownVisit): Promise<void> {
    const url = `${environment.crm.baseUrl}/account/${account_uuid}`;
    // The log entry is not waited for, so the link opens without delay.
    void this.logger.info({ section: 'visit-detail' }, `Opening account page on CRM-web: ${url}`);
    await this.links.open(url);
  }

  openInBrowser(visit: ShownVisit): Promise<void> {
    // The coordinates hold a single space, after the comma, so replacing the first one is enough:
    // "48.1, 11.5" becomes "48.1,11.5".
    return this.links.open(environment.mapPlaces.baseUrl + this.coordinates(visit).replace(' ', ''));
  }

  protected override entered(): unknown {
    // Adds what is entered outside the visit draft; the base class knows nothing of these three.
    return [super.entered(), this.eventEdits(), this.time(), this.selectedActivityTypes()];
  }

  /** Without a time, what was entered for the calendar waits here. */
  protected override isBeingEdited(): boolean {
    return super.isBeingEdited() || this.isBusy() || Object.keys(this.eventEdits()).length > 0;
  }

  /**
   * Only the keys matter to isBeingEdited: an empty object means that the event was not touched.
   */
  private eventEdits(): object {
    return this.event().changes(this.calendarEvents.getTableColumns());
  }

  protected override async readRecord(): Promise<ShownVisit | null> {
    const visit = await super.readRecord();
    // Set before the visit is handed back, because show does not wait for anything and takes the
    // event from this field. Without a visit it becomes null, so no event of an earlier one
    // remains.
    this.storedEvent =
      visit && (await this.calendarEvents.findOneLocalP({ eventable_uuid: visit.uuid, deleted_at: null }));
    return visit;
  }

  protected override show(visit: ShownVisit | null): void {
    super.show(visit);
    if (!visit) return;
    const { id, uuid, owner_id } = visit;
    // A new event carries its link to the visit from the start, so only the time is still needed
    // before it can be saved.
    const link = { eventable_type: ModelClassName.VISIT, eventable_id: id, eventable_uuid: uuid, owner_id };
    this.event.set(new RecordDraft(this.storedEvent ?? Object.assign(new CalendarEvent(), link)));
    // Has to follow the line above, since the time is derived from the event just set.
    this.time.set(visitTime(this.event().record));
    this.selectedActivityTypes.set(visit.activity_types);
  }

  protected override beforeSave(visit: ShownVisit): void {
    // The selection is kept in a signal of its own and reaches the record only here.
    visit.activity_types = this.selectedActivityTypes() as number[];
  }

  /** A visit without a time has no place in the calendar. */
  protected override async saveRelated(): Promise<void> {
    const event = this.event();
    // The time goes into the event before the check below, which looks at the event's start and
    // end.
    Object.assign(event.record, storedTime(event.record, this.time()));
    // An event that has a uuid is saved even when its time was cleared, so the clearing is stored
    // too. One without a uuid needs both start and end.
    if (event.record.uuid || (event.record.start && event.record.end)) await event.save(this.calendarEvents);
  }

  /**
   * Runs a step on the draft that was there at the start. The step answers with the changed
   * columns, which the draft accepts without another reading of the visit.
   */
  private async takeStep(
    section: string,
    step: (visit: ShownVisit) => Promise<StepChanges | undefined>,
  ): Promise<void> {
    const draft = this.draft();
    if (!draft) return;
    let changes: StepChanges | undefined;
    await this.perform(async () => {
      changes = await step(draft.record);
      if (changes) draft.accept(changes);
    }, section);
    // No changes means that the step gave no answer, for instance because the visit is gone, so
    // the page shows what the device holds now.
    if (!changes) await this.load();
  }

  protected override tellFailure(error: unknown, section: string): Promise<unknown> {
    // stepError yields the arguments for handleError; the last text is the message key for
    // geolocation trouble.
    return this.handleError(...stepError(error, section, 'common.error.geolocation'));
  }
}
