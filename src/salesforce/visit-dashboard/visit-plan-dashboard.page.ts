/*
 * Combines three sources that arrive independently: the viewer with his people, the downloaded
 * rows, and the targets from the accounts. Each lands in a signal, and `figures` joins them with
 * the choice in `whose`; tiles, rings, bars and chart all derive from `figures`, so a change of
 * any source redraws them. Entering the page starts the read of the viewer and the read of the
 * stored rows side by side, and the rows are downloaded only if they are absent or outdated.
 * Finished syncs and an opened database start the reading of people or accounts again.
 */
import { Component, computed, ErrorHandler, inject, signal } from '@angular/core';
import { IonButton, IonButtons, IonContent, IonIcon, IonSpinner } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { caretDown, cloudOfflineOutline, refresh } from 'ionicons/icons';
import { localNow } from '../../core/dates';
import { Translator } from '../../core/translator';
import type { User } from '../../data/entities/accounts';
import { AccountService } from '../../services/accounts/account.service';
import { AuthService } from '../../services/users/auth.service';
import { UserService } from '../../services/users/user.service';
import { BasePage } from '../../ui/base/base-page';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { LoadingComponent } from '../../ui/notice/loading.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { relativeTimeOf } from '../../ui/pipes/relative-time';
import { ChartComponent } from '../dashboard/chart.component';
import { BLUE, GREEN } from '../dashboard/colors';
import { type Figure, FigureListComponent } from '../dashboard/figure-list.component';
import { RingCardComponent } from '../dashboard/ring-card.component';
import type { Person, WhoseFigures } from '../dashboard/whose-figures';
import { WhoseFiguresBarComponent } from '../dashboard/whose-figures-bar.component';
import { DashboardFilterPopup } from '../dashboard/whose-figures.popup';
import { type DashboardRows, DashboardRowsService, isOutdated } from './dashboard-rows.service';
import { teamChart } from './team-chart';
import { type AccountTargets, barsOf, type Measure, VisitFigures } from './visit-figures';

/**
 * TOP has no manager, MIDDLE has a manager and people below him, and LOW has a manager and nobody
 * below.
 */
enum DashboardUserLevel {
  TOP = 'TOP',
  MIDDLE = 'MIDDLE',
  LOW = 'LOW',
}

interface Viewer {
  user: User;
  level: DashboardUserLevel;
  /** Everybody below him. */
  people: Person[];
}

/**
 * The null id is what `barsOf` takes as all teams, so it has to survive wherever this entry is
 * copied.
 */
const ALL_TEAMS: WhoseFigures = { type: 'team', user: { id: null, fullname: '', manager_id: null } };

/**
 * The order here is that of the rings and of the choices for the bar chart.
 */
const MEASURES: { value: Measure; title: string; color: string }[] = [
  { value: 'engagement', title: 'visitPlanDashboard.adherenceEngagementStrategy', color: BLUE },
  { value: 'visitPlan', title: 'visitPlanDashboard.adherenceVisitPlan', color: GREEN },
];

/** The visits of this month beside what was planned, for the user, his team or one of its members. */
@Component({
  selector: 'page-visit-plan-dashboard',
  imports: [
    CardComponent,
    ChartComponent,
    FigureListComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonSpinner,
    LoadingComponent,
    NoticeComponent,
    PageColumnComponent,
    RingCardComponent,
    SalesHeaderComponent,
    TranslatePipe,
    WhoseFiguresBarComponent,
  ],
  templateUrl: './visit-plan-dashboard.page.html',
  styleUrls: ['./visit-plan-dashboard.page.css', '../dashboard/charted-table.css'],
})
export class VisitPlanDashboardPage extends BasePage {
  readonly viewer = signal<Viewer | undefined>(undefined);
  /** Read after the rest, as there may be thousands of accounts. */
  readonly accounts = signal<AccountTargets | undefined>(undefined);
  /**
   * Holds for the head of all teams; `initialise` replaces it for everybody else.
   */
  readonly whose = signal(ALL_TEAMS);
  readonly dashboardData = signal<DashboardRows | null>(null);
  readonly isLoading = signal(false);
  readonly hasFailed = signal(false);
  readonly barData = signal<Measure>('engagement');

  /**
   * The age is counted up to `enteredAt`, not to the running clock, so it moves only when that
   * signal or the data is set.
   */
  readonly humanDate = computed(() => {
    const data = this.dashboardData();
    return data && relativeTimeOf(data.fetchedAt, this.enteredAt());
  });
  /**
   * Undefined until both viewer and rows are there. Accounts may still be missing; the figures are
   * built again when they come.
   */
  readonly figures = computed(() => {
    const viewer = this.viewer();
    const data = this.dashboardData();
    if (!viewer || !data) return undefined;
    return new VisitFigures(barsOf(this.whose(), viewer.user, viewer.people), data.rows, this.accounts());
  });
  readonly tiles = computed<Figure[]>(() => {
    const figures = this.figures();
    if (!figures) return [];
    return [
      { label: 'executedVisits', value: figures.sum('number_completed_visits_month') },
      { label: 'executedVisitsToday', value: figures.sum('number_completed_visits_today') },
      { label: 'totalNumberOfProspects', value: figures.prospects ?? '…' },
      { label: 'executedProspectVisits', value: figures.sum('number_completed_prospect_visits_month') },
      { label: 'unvisitedAccounts', value: figures.sum('number_unvisited_accounts') },
    ].map(({ label, value }) => ({ label: `visitPlanDashboard.${label}`, value }));
  });
  /**
   * Requires `figures` to exist, so it must not be read before the viewer and the rows are there.
   */
  readonly rings = computed(() =>
    MEASURES.map(({ value: measure, ...look }) => {
      const { done, goal, percentage } = this.figures()!.adherence(measure);
      const figures = [
        { label: 'visitPlanDashboard.target', value: goal },
        { label: 'visitPlanDashboard.executed', value: done },
      ];
      return { ...look, percentage, figures };
    }),
  );
  readonly measure = computed(() => MEASURES.find(({ value }) => value === this.barData())!);
  /** A representative has nobody else to choose. */
  readonly manager = computed(() => {
    const viewer = this.viewer();
    return viewer?.level === DashboardUserLevel.LOW ? undefined : viewer;
  });
  /**
   * For a team this needs `figures` as the rings do; for one person the list is empty without
   * touching them.
   */
  readonly bars = computed(() => (this.whose().type === 'team' ? this.figures()!.team(this.barData()) : []));
  readonly chart = computed(() => teamChart(this.bars(), this.measure().color));
  readonly icons = { down: caretDown, failed: cloudOfflineOutline, refresh };

  private readonly enteredAt = signal(localNow());
  private readonly accountService = inject(AccountService);
  private readonly authService = inject(AuthService);
  private readonly errorHandler = inject(ErrorHandler);
  private readonly rowsService = inject(DashboardRowsService);
  private readonly translator = inject(Translator);
  private readonly userService = inject(UserService);

  override ionViewWillEnter(): void {
    // This runs at every entry, so earlier subscriptions go first, or each event would be handled
    // several times.
    this.cleanSubscribers();
    this.subscribers.push(
      this.events.subscribe('database:opened', () => this.initialise()),
      // A team that was read before its people had come is read anew; a choice among them stays.
      this.events.subscribe('sync:finished', () => {
        const viewer = this.viewer();
        // With people known only the accounts are read again, because `initialise` would set a
        // manager's choice back to his own team.
        return viewer?.people.length ? this.readAccounts(viewer) : this.initialise();
      }),
    );
    this.enteredAt.set(localNow());
    // Neither waits for the other: `figures` appears once both have delivered, in whichever order.
    void this.initialise();
    void this.showStored();
  }

  /** A manager starts with his team. Whom the head of all teams has chosen stays. */
  async initialise(): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    if (!user) return;
    const people = await this.userService.getMinionsTree({ user });
    const { TOP, MIDDLE, LOW } = DashboardUserLevel;
    // A missing manager decides first, so such a user is TOP even with nobody below him.
    const level = !user.manager_id ? TOP : people.length ? MIDDLE : LOW;
    if (level !== TOP) this.whose.set({ type: level === MIDDLE ? 'team' : 'user', user });
    // Set before the accounts are read, so the page can already show figures while the prospects
    // are pending.
    this.viewer.set({ user, level, people });
    await this.readAccounts({ user, people });
  }

  async loadDashboardData(): Promise<void> {
    // A refresh during a running download is ignored, so two downloads never overlap here.
    if (this.isLoading()) return;
    this.isLoading.set(true);
    try {
      // A null result counts as a failure and leaves the rows on the screen as they were.
      const data = await this.rowsService.download(await this.findUserName());
      if (data) this.dashboardData.set(data);
      this.hasFailed.set(!data);
      // Moved on after the download, or the new rows would have been fetched later than the moment
      // their age is counted from.
      this.enteredAt.set(localNow());
    } catch (error) {
      // The user sees that it failed, and the error itself goes on to the handler instead of to
      // the caller.
      this.hasFailed.set(true);
      this.errorHandler.handleError(error);
    } finally {
      this.isLoading.set(false);
    }
  }

  async changeChart(): Promise<void> {
    const choices = await Promise.all(
      MEASURES.map(async ({ value, title }) => ({ value, text: await this.translator.translate(title) })),
    );
    const measure = await this.overlays.choose('visitPlanDashboard.barChart', choices, this.barData());
    // Closing the choice without a value keeps the present measure.
    if (measure) this.barData.set(measure);
  }

  async openDashboardFilter({ user, level, people }: Viewer): Promise<void> {
    // `people` goes down through all levels, but only direct reports head a team.
    const reports = people.filter(({ manager_id }) => manager_id === user.id);
    const isTop = level === DashboardUserLevel.TOP;
    const all = { ...ALL_TEAMS.user, fullname: await this.translator.translate('visitPlanDashboard.filter.all') };
    const choice = await this.overlays.open(DashboardFilterPopup, {
      title: 'visitPlanDashboard.filter.label',
      teamList: isTop ? [all, ...reports] : [user],
      userList: isTop ? people : [...reports, user],
      selected: this.whose(),
    });
    if (choice) this.whose.set(choice);
  }

  /** Older figures stand, with their age, until newer ones have come. */
  private async showStored(): Promise<void> {
    const stored = await this.rowsService.read(await this.findUserName());
    // Shown before the age is checked, so old figures fill the page while the download runs.
    if (stored) this.dashboardData.set(stored);
    if (!stored || isOutdated(stored)) await this.loadDashboardData();
  }

  private async readAccounts({ user, people }: Pick<Viewer, 'user' | 'people'>): Promise<void> {
    // The user is included beside his people, since his own accounts count in his team's prospects
    // and targets.
    this.accounts.set(await this.accountService.getTargetsByOwner([user, ...people].map(({ id }) => id!)));
  }

  private async findUserName(): Promise<string> {
    return (await this.authService.getAuthenticatedUserP())?.username ?? '';
  }
}
