/*
 * Shows visits in a month, week or day view and lets the user open, plan, choose and delete them.
 * The mode, the day that shows and the moment tapped last are separate signals; the marks and the
 * list of a day are computed from them and from the loaded visits. Turning pages, tapping a day
 * and the start of a new day go through onCurrentDateChanged, which reads a month only if it is
 * not the one loaded last. Entering the page, an update from outside and a closed visit modal
 * force a fresh read.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import {
  IonButton,
  IonButtons,
  IonContent,
  IonHeader,
  IonIcon,
  IonLabel,
  IonSegment,
  IonSegmentButton,
  IonToolbar,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { add, chevronBack, chevronForward, trashOutline } from 'ionicons/icons';
import { localNow, localToday } from '../../core/dates';
import { Network } from '../../platform/network';
import { AuthService } from '../../services/users/auth.service';
import { VisitService } from '../../services/visits/visit.service';
import { firstValueFrom } from 'rxjs';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { SwipeDirective } from '../../ui/gesture/swipe.directive';
import { type DayMark, MonthGridComponent } from '../../ui/month-grid/month-grid.component';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import {
  type CalendarMode,
  calendarTitle,
  type CalendarVisit,
  dayOf,
  isFreeHour,
  isInView,
  stepped,
  toCalendarVisits,
  weeksOfMonth,
} from './calendar-visits';
import { NewVisitModal } from './new-visit.modal';
import { VisitCalendarComponent } from './visit-calendar.component';
import { getVisitStatusColor } from './visit-states';

/** The start of a visit that is planned from a day of the month. */
const MORNING = '09:00:00';

/** The visits by month, week and day. */
@Component({
  selector: 'page-activities',
  imports: [
    AppToolbarComponent,
    CardComponent,
    DateFormatPipe,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    IonToolbar,
    MonthGridComponent,
    PageColumnComponent,
    SwipeDirective,
    TranslatePipe,
    VisitCalendarComponent,
  ],
  templateUrl: './activities.page.html',
  styleUrl: './activities.page.css',
  host: { '(document:visibilitychange)': 'beginDay()' },
})
export class ActivitiesPage extends BasePage {
  readonly modes: CalendarMode[] = ['month', 'week', 'day'];
  /**
   * The width decides the first mode only; after that setMode does.
   */
  readonly mode = signal<CalendarMode>(this.smallWidth() ? 'day' : 'month');
  /** A day ("YYYY-MM-DD") of the month, week or day that shows. */
  readonly currentDate = signal(localToday());
  /** Local date and time of the day or hour that was tapped last. */
  readonly selectedDate = signal(localNow());
  readonly selectedDay = computed(() => this.selectedDate().slice(0, 10));
  readonly visits = signal<CalendarVisit[]>([]);
  readonly marks = computed(() => {
    // The map holds one mark a day, and the selected day is set last so that it wins: with visits
    // on the 5th and 7th and the 7th selected, the 5th is "busy" and the 7th "selected".
    const marks = new Map<string, DayMark>(this.visits().map(visit => [dayOf(visit), { style: 'busy' }]));
    return marks.set(this.selectedDay(), { style: 'selected' });
  });
  /**
   * A visit that runs past midnight is listed only under the day on which it starts.
   */
  readonly listEvents = computed(() => this.visits().filter(visit => dayOf(visit) === this.selectedDay()));
  readonly icons = { add, back: chevronBack, forward: chevronForward, remove: trashOutline };
  readonly title = calendarTitle;
  readonly colorOf = getVisitStatusColor;

  private readonly authService = inject(AuthService);
  private readonly network = inject(Network);
  private readonly router = inject(Router);
  private readonly visitService = inject(VisitService);
  private readonly loads = new LatestLoad();
  /**
   * The month ("YYYY-MM") that was loaded last, or empty before the first load succeeds.
   */
  private lastLoad = '';
  private today = localToday();

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Goes before the load, which must read the month of the new day if the date has turned.
    this.beginDay();
    void this.loadEvents(this.currentDate(), false);
  }

  override updatePageContent(): void {
    void this.loadEvents(this.currentDate(), false);
  }

  /** Who left the app open overnight wants his new day. */
  beginDay(): void {
    // The document also reports being hidden, or shown again on the same day; the user then keeps
    // his place in the calendar.
    if (localToday() === this.today) return;
    this.today = localToday();
    this.selectedDate.set(localNow());
    void this.onCurrentDateChanged(this.today);
  }

  setMode(mode: unknown): void {
    // Needs no load: a month is read with its whole weeks, so the week or day around currentDate
    // is already there.
    this.mode.set(mode as CalendarMode);
  }

  step(by: number): Promise<void> {
    // The mode is the unit of the step: from 2024-03-05 one step leads to 2024-04-05, 2024-03-12
    // or 2024-03-06.
    return this.onCurrentDateChanged(stepped(this.mode(), this.currentDate(), by));
  }

  onCurrentDateChanged(day: string): Promise<void> {
    this.currentDate.set(day);
    return this.loadEvents(day);
  }

  onDaySelected(day: string): Promise<void> {
    // Set before the load, so that the mark and the list move at once and do not wait for the
    // visits.
    this.selectedDate.set(`${day} ${MORNING}`);
    return this.onCurrentDateChanged(day);
  }

  /** A tap on a free hour plans a visit there. */
  async onTimeSelected(time: string): Promise<void> {
    // The hour is remembered even if it is taken and no modal opens.
    this.selectedDate.set(time);
    if (isFreeHour(this.visits(), time)) await this.openCreateVisitModal(time);
  }

  /**
   * Callers that expect changed visits pass false, since the month would otherwise be skipped as
   * already loaded.
   */
  async loadEvents(day: string, skipsLastMonth = true): Promise<void> {
    const month = day.slice(0, 'YYYY-MM'.length);
    if (skipsLastMonth && month === this.lastLoad) return;
    // Taken before the first wait. Who turns quickly from March to May starts several loads, and
    // an answer for an earlier month that comes in late must not replace the visits of May.
    const isLatest = this.loads.begin();
    await this.attempt(async () => {
      const [user, visits] = await Promise.all([
        this.authService.getAuthenticatedUserP(),
        firstValueFrom(this.visitService.getVisitSchedule(...weeksOfMonth(day))),
      ]);
      if (!isLatest()) return;
      // Set only once the visits are in, so that a month whose load failed is tried again.
      this.lastLoad = month;
      // The user id serves to tell which visits may be deleted; without a user it is 0.
      this.visits.set(toCalendarVisits(visits, user?.id ?? 0));
    }, 'activities');
  }

  /** In the week or day that shows, which may have been turned to without a tap on an hour. */
  createVisit(): Promise<void> {
    const [mode, day, selected] = [this.mode(), this.currentDate(), this.selectedDate()];
    // With 10:00 on 5 March selected and the day view turned to 6 March, the start becomes 09:00
    // on 6 March.
    return this.openCreateVisitModal(isInView(mode, day, selected) ? selected : `${day} ${MORNING}`);
  }

  async openCreateVisitModal(start: string): Promise<void> {
    if (!this.network.online) {
      this.utility.presentI18nToast('visits.message.network.noConnection', 'warning');
      return;
    }
    // The modal gets ISO text with the offset, such as "2024-03-05T09:00:00+01:00", instead of the
    // local form with a space.
    await this.overlays.open(NewVisitModal, { start: dayjs(start).format() });
    await this.loadEvents(this.currentDate(), false);
  }

  showEventDetail({ uuid }: CalendarVisit): Promise<boolean> {
    return this.router.navigate(['/activities/visit-detail', uuid]);
  }

  async chooseVisit(visits: CalendarVisit[]): Promise<void> {
    const choices = visits.map(value => ({ value, text: `${dayjs(value.startTime).format('h:mm A')} ${value.title}` }));
    // Closing the choice without a pick gives no visit, and the page stays.
    const visit = await this.overlays.choose('activities.label', choices);
    if (visit) await this.showEventDetail(visit);
  }

  async confirmDeleteVisit(visit: CalendarVisit): Promise<void> {
    if (await this.utility.confirm('visits.message.dialog.deleteVisit', visit.title, true))
      await this.deleteVisit(visit);
  }

  async deleteVisit(visit: CalendarVisit): Promise<void> {
    await this.attempt(async () => {
      await this.visitService.deleteP(visit);
      // Taking the visit out of the signal updates marks and list without another load; a failed
      // delete throws before this and leaves it in place.
      this.visits.update(visits => visits.filter(({ uuid }) => uuid !== visit.uuid));
      this.utility.presentI18nToast('visits.message.info.deletedSucceed', 'success');
    }, 'activities');
  }
}
