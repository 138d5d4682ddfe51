/*
 * Shows one visit, found by the uuid in the route, and carries out its steps: check in, check out,
 * reopen, reschedule and cancel. Everything hangs on the visit signal, from which the controls,
 * the time and the map are computed. loadVisit fills it from the store, and takeOver merges in
 * what a step has just stored. Check-in, reopening and cancelling first load the visit again
 * through still and stop if the step is no longer possible.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton, IonContent, IonFooter, IonIcon, IonSpinner, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import {
  calendarOutline,
  callOutline,
  closeCircleOutline,
  locationOutline,
  mailOutline,
  peopleOutline,
} from 'ionicons/icons';
import { SyncType } from '../../background/sync-info';
import { localToday } from '../../core/dates';
import { environment } from '../../core/environment';
import { Translator } from '../../core/translator';
import { DatabaseService } from '../../data/database.service';
import { Visit, VisitStatus } from '../../data/entities/visits';
import { toEntity } from '../../data/entity-copy';
import { changedByUser } from '../../data/local-edits';
import { besideStoredNotes } from '../../data/merge-notes';
import { EmailComposer } from '../../platform/email-composer';
import { PhoneDialler } from '../../platform/phone-dialler';
import { GeolocationService, type PositionResult } from '../../services/device/geolocation.service';
import { StdListService } from '../../services/standard-lists/std-list.service';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { LacksDirective } from '../../ui/form/lacks.directive';
import { FooterActionComponent } from '../../ui/header/footer-action.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { MapComponent } from '../../ui/map/map.component';
import { HasPermissionDirective } from '../../ui/permissions/has-permission.directive';
import { DefaultPipe } from '../../ui/pipes/default.pipe';
import { stepError } from '../../visits/visit/visit-steps';
import { QuentaVisitCheckoutPopover } from './quenta-visit-checkout.popover';
import { RescheduleModal } from './reschedule.modal';
import { VisitAttendeesComponent } from './visit-attendees.component';
import { type VisitControls, visitControls } from './visit-controls';
import { type VisitDetail, VisitDetailService } from './visit-detail.service';
import { type CheckoutAnswer, VisitExecutionService } from './visit-execution.service';
import { accountPoint, visitMap } from './visit-map';
import { VisitWorkComponent } from './visit-work.component';
import { eventSpan } from './event-span';

const AGENDA = '/sfa-quenta/agenda';

@Component({
  selector: 'app-page-visit-detail',
  imports: [
    DefaultPipe,
    FooterActionComponent,
    HasPermissionDirective,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonSpinner,
    LacksDirective,
    MapComponent,
    SalesHeaderComponent,
    TranslatePipe,
    VisitAttendeesComponent,
    VisitWorkComponent,
  ],
  templateUrl: './quenta-visit-detail.page.html',
  styleUrl: './quenta-visit-detail.page.css',
  host: { '(document:visibilitychange)': 'beginDay()' },
})
export class QuentaVisitDetailPage extends BasePage {
  readonly icons = { calendarOutline, callOutline, closeCircleOutline, locationOutline, mailOutline, peopleOutline };
  readonly agenda = AGENDA;
  readonly mapTiles = environment.visitMap;
  readonly visit = signal<VisitDetail | null>(null);
  readonly isLoaded = signal(false);
  readonly isInProgress = computed(() => this.visit()?.status_id === VisitStatus.IN_PROGRESS);
  /**
   * Computed only when read, and it needs a visit by then; still therefore checks for one before
   * it asks for the controls. It also depends on today, so a new date alone can change which step
   * is possible.
   */
  readonly controls = computed(() => visitControls(this.visit()!, this.today()));
  readonly time = computed(() => eventSpan(this.visit()!.calendar_event_start, this.visit()!.calendar_event_end));
  /**
   * With the store's place known, the map is there before the user's position and is computed
   * again when that arrives.
   */
  readonly map = computed(() => {
    const [visit, position] = [this.visit(), this.position()];
    // Without the store's place the map waits for the user's, so that it does not jump.
    if (!visit || (!position && !accountPoint(visit))) return null;
    return visitMap(visit, position?.coords ?? null, this.youAreHere());
  });

  private readonly today = signal(localToday());
  private readonly position = signal<PositionResult | null>(null);
  private readonly youAreHere = signal('');
  private readonly loads = new LatestLoad();
  private readonly uuid = inject(ActivatedRoute).snapshot.paramMap.get('uuid');
  private readonly database = inject(DatabaseService);
  private readonly details = inject(VisitDetailService);
  private readonly execution = inject(VisitExecutionService);
  private readonly geolocation = inject(GeolocationService);
  private readonly stdLists = inject(StdListService);
  private readonly navigation = inject(NavController);
  private readonly translator = inject(Translator);
  private readonly email = inject(EmailComposer);
  private readonly dialler = inject(PhoneDialler);

  constructor() {
    super();
    // These last from construction on, not just from entry. While a step is running, even a full
    // sync does not reload the visit, so the load cannot get in the way of what the step puts on
    // the screen.
    this.subscribers = [
      this.events.subscribe('sync:finished', () => this.awaitServerId()),
      this.events.subscribe('view:update', finished => {
        // What the user does here is on the screen already, so finished uploads need not reload it.
        if (finished?.sync_type === SyncType.FULL && !this.isBusy()) void this.loadVisit();
      }),
    ];
  }

  override async ionViewWillEnter(): Promise<void> {
    if (!this.database.isConnected()) return;
    // The date is renewed before the visit is loaded, so the controls are not judged by yesterday.
    // The map comes last because loadMap needs the visit and returns at once without one.
    this.beginDay();
    await this.loadVisit();
    await this.loadMap();
  }

  /** The app may have been open overnight. */
  beginDay(): void {
    this.today.set(localToday());
  }

  async loadVisit(): Promise<void> {
    if (!this.uuid) return;
    // Loads can overlap, for example when a sync ends while a step checks the visit. If the
    // earlier one finishes last, its result is dropped here and cannot replace the newer one.
    const isNewest = this.loads.begin();
    const visit = await this.details.find(this.uuid);
    if (!isNewest()) return;
    this.visit.set(visit);
    // Also set when nothing was found, so a null visit with isLoaded true means that there is
    // none, not that it is still loading.
    this.isLoaded.set(true);
  }

  async loadMap(): Promise<void> {
    const visit = this.visit();
    if (!visit) return;
    if (!accountPoint(visit)) {
      this.utility.presentI18nToast('visitDetail.message.warning.noLocationInfoPresent', 'warning');
    }
    // The label is set before the position, so the map does not first show the user's place
    // without its text.
    this.youAreHere.set(await this.translator.translate('visitDetail.youAreHere'));
    this.position.set(await this.geolocation.getCurrentPosition());
  }

  /**
   * Does nothing when the controls offer no step. It does not wait for the step either, so a
   * second tap can arrive before the first is done; checkIn and reopen look at the visit again for
   * that reason.
   */
  takeStep(): void {
    const steps = {
      checkIn: () => this.checkIn(),
      checkOut: () => this.checkOut(),
      reopen: () => this.confirmReopen(),
    };
    const { step } = this.controls();
    if (step) void steps[step]();
  }

  checkIn(): Promise<void> {
    return this.perform(async () => {
      if (!(await this.still(({ step }) => step === 'checkIn'))) return;
      const stored = await this.execution.checkIn(this.visit()!);
      // The screen shows the check-in before the other visits are dealt with, and those are left
      // only once this check-in is stored.
      this.takeOver(stored);
      await this.execution.leaveOtherVisits(stored);
      this.utility.presentI18nToast('visitDetail.message.info.checkInDone', 'success');
    }, 'sfa-visit-checkin');
  }

  /** An upload may have brought what others have noted. */
  async checkOut(): Promise<void> {
    await this.loadVisit();
    const note = this.visit()?.visit_notes;
    // The popup gets the note just loaded, and the same text is kept as the base against which the
    // answer is compared.
    const answer = await this.overlays.openPopover(QuentaVisitCheckoutPopover, { note });
    if (!answer) return;
    const { visit_notes, ...others } = answer;
    const shown = { visit_notes: note };
    // Read once more because the popup may have been open for long. If the visit is no longer
    // found, the note shown to the user stands in for the stored one.
    const stored = (await this.details.find(this.uuid!)) ?? shown;
    await this.performCheckOut({
      ...others,
      ...besideStoredNotes(changedByUser({ visit_notes }, shown), shown, stored),
    });
  }

  /**
   * Passes the answer on as it is, so notes from elsewhere must have been merged into it before.
   */
  performCheckOut(answer: CheckoutAnswer): Promise<void> {
    return this.perform(async () => {
      this.takeOver(await this.execution.checkOut(this.visit()!, answer));
      this.utility.presentI18nToast('visitDetail.message.info.checkOutDone', 'success');
    }, 'sfa-visit-checkout');
  }

  async confirmReopen(): Promise<void> {
    const parts = ['title', 'sfaMessage', 'buttons'];
    const texts = await this.utility.getDialogTranslations('visits.message.dialog.reopenVisit', parts);
    // The declared type of the dialog texts does not include this extra part, so the cast adds it;
    // it then serves as the dialog's message.
    const { sfaMessage } = texts as typeof texts & { sfaMessage: string };
    if (await this.utility.ask({ ...texts, message: sfaMessage })) await this.reopen();
  }

  reopen(): Promise<void> {
    return this.perform(async () => {
      // Checked after the user's answer, since the visit may have changed while the dialog was
      // open.
      if (!(await this.still(({ step }) => step === 'reopen'))) return;
      this.takeOver(await this.execution.reopen(this.visit()!));
    }, 'sfa-visit-checkout');
  }

  reschedule(): Promise<void> {
    const props = { calendarEventUuid: this.visit()!.calendar_event_uuid };
    const finish = ({ refresh }: { refresh: boolean }) => {
      // Loaded again only if the modal reports a change; closing it without one leaves the screen
      // alone.
      if (refresh) void this.loadVisit();
    };
    return this.onListItemSelect(RescheduleModal, props, {}, finish, 'bottom-popup');
  }

  async cancelMeeting(): Promise<void> {
    const reasons = await this.stdLists.findLocalStdListP('SelectionVisitRejectionReason');
    const texts = await Promise.all(reasons.map(({ i18n_key }) => this.translator.translate(i18n_key ?? '')));
    // Promise.all keeps the order of the reasons, so the text at an index belongs to the reason at
    // the same index. The first reason is suggested; with no reasons at all the suggestion is
    // undefined.
    const choices = reasons.map(({ id }, index) => ({ value: id, text: texts[index] }));
    const reason = await this.overlays.choose(
      'visitPlanDetail.message.cancelMeeting.title',
      choices,
      choices[0]?.value,
    );
    // Leaving the question without a choice cancels nothing.
    if (!reason) return;
    await this.perform(async () => {
      if (!(await this.still(({ canCancel }) => canCancel))) return;
      await this.execution.cancel(this.visit()!, reason);
      // When there is no page to go back to, pop yields false and the agenda is opened instead, so
      // the user does not stay on the cancelled visit.
      if (!(await this.navigation.pop())) await this.navigation.navigateBack(AGENDA);
    }, 'sfa-visit-cancel');
  }

  /**
   * Needs a visit with an address: the exclamation marks satisfy the compiler but check nothing at
   * run time. The same holds for the phone number in startCall.
   */
  sendMail(): void {
    this.handOver(this.email.compose(this.visit()!.account_general_email!));
  }

  startCall(): void {
    this.handOver(this.dialler.call(this.visit()!.account_general_phone!));
  }

  /** Surveys and checks are open to a new visit once the server knows it. */
  private awaitServerId(): void {
    // A visit that already has its server id is left alone, so later syncs cause no load from
    // here.
    if (this.visit() && !this.visit()!.id) void this.loadVisit();
  }

  /**
   * The mail or phone app opens on its own time and nobody waits for it. A failure is caught and
   * logged at debug level, without a message to the user.
   */
  private handOver(opened: Promise<void>): void {
    opened.catch((error: unknown) =>
      this.logger.debug({ section: 'visit-detail', error: String(error) }, 'Not opened'),
    );
  }

  protected override tellFailure(error: unknown, section: string): Promise<unknown> {
    // stepError gives the complete argument list for handleError, with the last text passed in for
    // trouble with the position.
    return this.handleError(...stepError(error, section, 'common.error.geolocationSFA'));
  }

  /** The visit may have been made on another device, or cancelled, since it was shown: then nothing is written. */
  private async still(isPossible: (controls: VisitControls) => boolean): Promise<boolean> {
    // The fresh visit goes into the signal first, so the controls judge the stored state. If the
    // step is refused, the screen already shows why: a visit completed elsewhere now offers
    // 'Reopen'.
    await this.loadVisit();
    if (this.visit() && isPossible(this.controls())) return true;
    this.utility.presentI18nToast('visitDetail.message.warning.changedMeanwhile', 'warning');
    return false;
  }

  private takeOver(stored: Visit): void {
    // Stored values win, while details that the stored visit lacks, such as the account's phone
    // number, stay from the shown one. Changing the shown object and returning it would not do,
    // because a signal given the same reference notifies nobody. A visit must be on the screen
    // already.
    this.visit.update(shown => Object.assign(toEntity(Visit, shown!), stored) as VisitDetail);
  }
}
