import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { DATETIME_FORMAT } from '../../core/dates';
import { Translator } from '../../core/translator';
import type { User } from '../../data/entities/accounts';
import { type OrderKPIData, OrderKPIDashboardService } from '../../services/orders/order-kpi-dashboard.service';
import { AuthService } from '../../services/users/auth.service';
import { UserService } from '../../services/users/user.service';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { type Tab, TabBarComponent } from '../../ui/header/tab-bar.component';
import { LoadingComponent } from '../../ui/notice/loading.component';
import { formatAmount } from '../../ui/pipes/amount.pipe';
import { ChartComponent } from '../dashboard/chart.component';
import { BLUE } from '../dashboard/colors';
import { type Figure, FigureListComponent } from '../dashboard/figure-list.component';
import { RingCardComponent } from '../dashboard/ring-card.component';
import type { WhoseFigures } from '../dashboard/whose-figures';
import { WhoseFiguresBarComponent } from '../dashboard/whose-figures-bar.component';
import { DashboardFilterPopup } from '../dashboard/whose-figures.popup';
import { segmentChart } from './segment-chart';

enum OrderDashboardFilterBy {
  MTD = 'MTD',
  DAILY = 'Daily',
}

interface Viewer {
  user: User;
  /** Everybody below him. */
  people: User[];
}

/** With the owners whose orders count. */
type SelectedUser = WhoseFigures & { userIds: number[] };

const SEES_SEGMENTS = 'ordering_dashboard_product_segment_value_tarvik_sfa_app';

/** Bounds in the form of the stored times, which are UTC: today as the user's calendar has it, or this month so far. */
function periodOf(filterBy: OrderDashboardFilterBy): { startDate: string; endDate: string } {
  const now = dayjs(Date.now());
  const [start, end] =
    filterBy === OrderDashboardFilterBy.DAILY
      ? [now.startOf('day'), now.endOf('day')]
      : [now.utc().startOf('month'), now.utc().endOf('day')];
  return { startDate: start.format(DATETIME_FORMAT), endDate: end.format(DATETIME_FORMAT) };
}

/** What was ordered today or this month, for the user, his team or one of its members. */
@Component({
  selector: 'order-dashboard',
  imports: [
    CardComponent,
    ChartComponent,
    FigureListComponent,
    IonContent,
    LoadingComponent,
    PageColumnComponent,
    RingCardComponent,
    SalesHeaderComponent,
    TabBarComponent,
    TranslatePipe,
    WhoseFiguresBarComponent,
  ],
  templateUrl: './order-dashboard.page.html',
  styleUrl: '../dashboard/charted-table.css',
})
export class OrderDashboardPage extends BasePage {
  readonly filterBy = signal(OrderDashboardFilterBy.MTD);
  readonly viewer = signal<Viewer | undefined>(undefined);
  readonly selectedUser = signal<SelectedUser | undefined>(undefined);
  readonly kpiData = signal<OrderKPIData | undefined>(undefined);
  readonly tabs: Tab<OrderDashboardFilterBy>[] = [
    { value: OrderDashboardFilterBy.MTD, text: 'orderDashboard.filter.mtd' },
    { value: OrderDashboardFilterBy.DAILY, text: 'orderDashboard.filter.daily' },
  ];
  readonly color = BLUE;

  readonly manager = computed(() => {
    const viewer = this.viewer();
    return viewer?.people.length ? viewer : undefined;
  });
  readonly tiles = computed<Figure[]>(() => {
    const { ordersSubmitted, avgOrderValue, ordersCancelled, valueOfCancelledOrders } = this.kpiData()!;
    return [
      { label: 'orderDashboard.ordersSubmitted', value: ordersSubmitted },
      { label: 'orderDashboard.avgOrderValue', value: this.amount(avgOrderValue) },
      { label: 'orderDashboard.cancelledOrders', value: ordersCancelled },
      { label: 'orderDashboard.valueOfCancelledOrders', value: this.amount(valueOfCancelledOrders) },
    ];
  });
  readonly totals = computed<Figure[]>(() => {
    const { targetAssortmentPlan, totalOrderValue } = this.kpiData()!;
    return [
      { label: 'orderDashboard.targetAssortmentPlan', value: this.amount(targetAssortmentPlan) },
      { label: 'orderDashboard.totalOrderValue', value: this.amount(totalOrderValue) },
    ];
  });
  readonly segments = computed(() => (this.kpiData()?.infoBySegmentMap ?? []).filter(node => 'parent' in node));
  readonly chart = computed(() => segmentChart(this.segments()));
  readonly formatAmount = formatAmount;

  private readonly currency = signal('');
  private readonly authService = inject(AuthService);
  private readonly loads = new LatestLoad();
  private readonly orderKPIDashboardService = inject(OrderKPIDashboardService);
  private readonly translator = inject(Translator);
  private readonly userService = inject(UserService);

  override ionViewWillEnter(): void {
    this.cleanSubscribers();
    this.subscribers.push(
      this.events.subscribe('database:opened', () => this.loadData()),
      // A team that was read before its people had come is read anew; a choice among them stays.
      this.events.subscribe('sync:finished', () => (this.manager() ? this.loadKPIData() : this.loadData())),
    );
    void this.loadData();
  }

  /** Starts with the whole team of a manager. */
  async loadData(): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    if (!user) return;
    const people = await this.userService.getMinionsTree({ user });
    this.selectedUser.set({ type: 'team', user, userIds: [...people, user].map(({ id }) => id!) });
    this.viewer.set({ user, people });
    await this.loadKPIData();
  }

  async changeFilter(filterBy: OrderDashboardFilterBy): Promise<void> {
    this.filterBy.set(filterBy);
    await this.loadKPIData();
  }

  async openUserFilter({ user, people }: Viewer): Promise<void> {
    const choice = await this.overlays.open(DashboardFilterPopup, {
      title: 'dashboardFilter.label',
      teamList: await this.userService.getTeamManagerList(user),
      userList: [user, ...people].sort((a, b) => (a.fullname ?? '').localeCompare(b.fullname ?? '')),
      selected: this.selectedUser()!,
    });
    if (!choice) return;
    const { type, user: chosen } = choice;
    const below = type === 'team' ? await this.userService.getUsersMinionIds(chosen) : [];
    this.selectedUser.set({ ...choice, userIds: [...below, chosen.id!] });
    await this.loadKPIData();
  }

  amount(value: number): string {
    return `${formatAmount(value, 0)} ${this.currency()}`.trim();
  }

  private async loadKPIData(): Promise<void> {
    const isLatest = this.loads.begin();
    await this.attempt(async () => {
      const data = await this.orderKPIDashboardService.getKPIData({
        ...periodOf(this.filterBy()),
        userIds: this.selectedUser()?.userIds,
        loadSegmentMap: this.viewer()?.user.hasPermissions([SEES_SEGMENTS]),
      });
      const currency = data.currencyTransKey && (await this.translator.translate(data.currencyTransKey));
      if (!isLatest()) return;
      this.currency.set(currency);
      this.kpiData.set(data);
    }, 'order-dashboard');
  }
}
