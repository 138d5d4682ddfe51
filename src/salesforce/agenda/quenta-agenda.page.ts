/*
 * Shows the user's visits for one day in week mode or for a whole month in month mode.
 * `selectedDate` is the day on show and decides what is loaded, while `currentDate` is the day a
 * new visit gets; `changeDay` sets both and a swipe sets the first alone. Loading runs through
 * `loadEvents`, which drops answers overtaken by a later request. Entering the page or returning
 * to it on a new day starts again at today.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonButtons, IonContent, IonIcon, IonToolbar } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { add, calendarOutline, chevronBack, chevronForward, locationOutline } from 'ionicons/icons';
import { DATE_FORMAT, localToday } from '../../core/dates';
import { AccountService } from '../../services/accounts/account.service';
import { AuthService } from '../../services/users/auth.service';
import { VisitService } from '../../services/visits/visit.service';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { FooterButtonComponent } from '../../ui/header/footer-button.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { SwipeDirective } from '../../ui/gesture/swipe.directive';
import { MonthGridComponent } from '../../ui/month-grid/month-grid.component';
import { LoadingComponent } from '../../ui/notice/loading.component';
import { permissions } from '../../ui/permissions/permissions';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { OwnerLineComponent } from '../../visits/visit/owner-line.component';
import { VisitCardComponent } from '../../visits/visit/visit-card.component';
import { WeekBarComponent } from '../../ui/week-bar/week-bar.component';
import { type AgendaRow, parseMonthVisitsToUi, parseVisitsToUi } from './agenda-visits';
import { QuentaNewVisitModal } from './quenta-new-visit.modal';

/**
 * With another language, `locale` stays as it is, which is 'en-US' from the start.
 */
const acceptedCalendarLanguages = ['en-US', 'pt-BR'];

/** The representative's own visits by week or month. */
@Component({
  selector: 'app-agenda',
  imports: [
    DateFormatPipe,
    FooterButtonComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonToolbar,
    LoadingComponent,
    MonthGridComponent,
    OwnerLineComponent,
    VisitCardComponent,
    SalesHeaderComponent,
    SwipeDirective,
    TranslatePipe,
    WeekBarComponent,
  ],
  templateUrl: './quenta-agenda.page.html',
  styleUrl: './quenta-agenda.page.css',
  host: { '(document:visibilitychange)': 'beginDay()' },
})
export class QuentaAgendaPage extends BasePage {
  /** "YYYY-MM-DD" */
  readonly selectedDate = signal(localToday());
  /** The day of a new visit: a swipe through the months leaves it. */
  readonly currentDate = signal(localToday());
  readonly viewMode = signal<'week' | 'month'>('week');
  readonly locale = signal('en-US');
  /**
   * Undefined means that visits are still being loaded; an empty array means that there are none.
   */
  readonly visits = signal<AgendaRow[] | undefined>(undefined);
  readonly monthVisits = computed(() => parseMonthVisitsToUi(this.visits() ?? []));
  /**
   * Comparing the strings is enough, because "YYYY-MM-DD" sorts by date: '2024-05-10' comes after
   * '2024-05-09'.
   */
  readonly isSameDayOrAfter = computed(() => this.currentDate() >= localToday());
  readonly may = permissions('visit_planning_management_tarvik_sfa_app', 'account_show_external_id_tarvik_sfa_app');
  readonly icons = { add, address: locationOutline, back: chevronBack, forward: chevronForward, view: calendarOutline };

  private readonly accountService = inject(AccountService);
  private readonly authService = inject(AuthService);
  private readonly router = inject(Router);
  private readonly visitService = inject(VisitService);
  private readonly loads = new LatestLoad();
  /**
   * The day on which `init` last ran; `beginDay` compares it with the clock.
   */
  private today = localToday();

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.init();
  }

  /** The day that shows stays. */
  override updatePageContent(): void {
    void this.loadEvents();
  }

  /** Who left the app open overnight wants his new day. */
  beginDay(): void {
    // The event fires when the app is hidden as well as when it comes back. On the same day
    // nothing happens, so the chosen day stays.
    if (localToday() !== this.today) void this.init();
  }

  async init(): Promise<void> {
    // Set before the first wait, so that another visibility change in the meantime does not start
    // over.
    this.today = localToday();
    // Not awaited yet: visits load while the language is looked up, and neither has to wait for
    // the other.
    const loaded = this.changeDay(this.today);
    const user = await this.authService.getAuthenticatedUserP();
    const language = await this.authService.getUserSelectedLanguageP(user);
    if (language && acceptedCalendarLanguages.includes(language)) this.locale.set(language);
    await loaded;
  }

  setView(): Promise<void> {
    this.viewMode.update(mode => (mode === 'week' ? 'month' : 'week'));
    // The old rows cover a day where a month is wanted, or the reverse. `show` would not clear
    // them, because the date stays the same.
    this.visits.set(undefined);
    return this.changeDay(this.selectedDate());
  }

  /**
   * Also moves the day of a new visit, unlike `onCurrentDateChanged`, which calls `show` directly.
   */
  changeDay(date: string): Promise<void> {
    this.currentDate.set(date);
    return this.show(date);
  }

  changeMonth(months: number): Promise<void> {
    return this.changeDay(this.dayInMonth(months));
  }

  onCurrentDateChanged(months: number): Promise<void> {
    return this.show(this.dayInMonth(months));
  }

  /**
   * Meant for month mode: `setView` toggles, so a tap on a day there leads to that day in week
   * mode. The date must be set first, because `setView` loads whatever `selectedDate` holds.
   */
  onTimeSelected(date: string): Promise<void> {
    this.selectedDate.set(date);
    return this.setView();
  }

  async loadEvents(): Promise<void> {
    const isLatest = this.loads.begin();
    // Week mode asks for the selected day alone, not for seven days.
    const period = this.viewMode() === 'month' ? 'month' : 'day';
    const visits = await this.visitService.findSfaPeriodhAgenda({ date: this.selectedDate(), period });
    // With quick changes of day, an earlier request can answer last; its rows would then stand
    // under the wrong date.
    if (isLatest()) this.visits.set(parseVisitsToUi(visits, type => this.accountService.getSubTypeSfaIcon(type)));
  }

  async toVisitDetail({ uuid, account_uuid }: AgendaRow): Promise<void> {
    // A visit without an account does not open.
    if (account_uuid) await this.router.navigate(['/sfa-quenta/visit-detail', uuid]);
  }

  openNewVisitModal(): Promise<void> {
    // Kept from before the modal opens, so that the page returns to the day for which the visit
    // was made, even after a swipe had moved the view elsewhere.
    const date = this.currentDate();
    return this.onListItemSelect<{ refresh: boolean }>(QuentaNewVisitModal, { date }, {}, ({ refresh }) => {
      if (refresh) void this.changeDay(date);
    });
  }

  private dayInMonth(months: number): string {
    // dayjs limits the day to the length of the target month: one month after 2024-05-31 is
    // 2024-06-30, and going back from there gives 2024-05-30.
    return dayjs(this.selectedDate()).add(months, 'month').format(DATE_FORMAT);
  }

  private show(date: string): Promise<void> {
    // No other day's visits stand under the heading of this one.
    if (date !== this.selectedDate()) this.visits.set(undefined);
    // Has to come before `loadEvents`, which reads the date from this signal.
    this.selectedDate.set(date);
    return this.loadEvents();
  }
}
