/*
 * Shows the start page and keeps its data fresh. App state supplies the user and edition, after
 * which loadData fetches the last sync date and, for the SFA edition, the day's visits. The same
 * load is triggered by entering the page, by the document's visibility changing, by the database
 * opening and by a finished sync; its guards drop calls that come too early or while another page
 * is in front. Results land in signals, from which computed values derive what is shown.
 */
import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonButton, IonButtons, IonContent, IonFooter, IonHeader, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { calendarOutline, cartOutline } from 'ionicons/icons';
import { SyncService } from '../../background/sync.service';
import { oneAtATime } from '../../core/one-at-a-time';
import { SubscriberBase } from '../../core/subscriber-base';
import { DatabaseService } from '../../data/database.service';
import type { User } from '../../data/entities/accounts';
import { VisitStatus } from '../../data/entities/visits';
import { InAppBrowser } from '../../platform/in-app-browser';
import { AccountService } from '../../services/accounts/account.service';
import { AppName, type AppState, AppStateService, DeviceType } from '../../services/users/app-state.service';
import { VisitService } from '../../services/visits/visit.service';
import { LatestLoad } from '../../ui/base/latest-load';
import { FooterActionComponent } from '../../ui/header/footer-action.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { LoadingComponent } from '../../ui/notice/loading.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { Overlays } from '../../ui/overlay/overlays.service';
import { permissions } from '../../ui/permissions/permissions';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import { AppConductor } from '../app-conductor';
import { AppVersionService, type NewVersionInfo } from './app-version.service';
import { CampaignActivitiesComponent } from './campaign-activities.component';
import { FirstSyncComponent } from './first-sync.component';
import { MenuButtonsComponent } from './menu-buttons.component';
import { NewVersionComponent } from './new-version.component';
import { type AgendaRow, type AgendaVisit, arrangeDay } from './todays-visits';
import { VisitRowComponent } from './visit-row.component';
import { VisitsOverviewComponent } from './visits-overview.component';

/** Where both editions start: what to do today. */
@Component({
  selector: 'app-page-dashboard',
  imports: [
    AppToolbarComponent,
    CampaignActivitiesComponent,
    DateFormatPipe,
    FirstSyncComponent,
    FooterActionComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    LoadingComponent,
    MenuButtonsComponent,
    NewVersionComponent,
    NoticeComponent,
    SalesHeaderComponent,
    TranslatePipe,
    VisitRowComponent,
    VisitsOverviewComponent,
  ],
  templateUrl: './dashboard.page.html',
  styleUrl: './dashboard.page.css',
  host: { '(document:visibilitychange)': 'loadData()' },
})
export class DashboardPage extends SubscriberBase {
  readonly user = signal<User | null>(null);
  readonly barTitle = signal('');
  readonly showSFAQuenta = signal(false);
  /**
   * Undefined until an SFA load has finished; for the other edition it stays so, and day is then
   * arranged from an empty list.
   */
  readonly SFAQuentaAgenda = signal<AgendaRow[] | undefined>(undefined);
  readonly currentDate = signal(new Date());
  readonly newVersionInfo = signal<NewVersionInfo | null>(null);
  /** Unknown until the first load. */
  readonly hasSynced = signal<boolean | undefined>(undefined);
  readonly day = computed(() => arrangeDay(this.SFAQuentaAgenda() ?? []));
  readonly inProgress = VisitStatus.IN_PROGRESS;
  readonly icons = { agenda: calendarOutline, order: cartOutline };
  readonly may = permissions(
    'ordering_tarvik_sfa_app',
    'read_active_campaigns_and_activities_dashboard_widgets',
    'visit_planning_management_brisco_app',
    'visit_plan_approval_brisco_app',
  );
  /**
   * Takes both permissions; either one alone is not enough.
   */
  readonly showSFA = computed(
    () => this.may().visit_planning_management_brisco_app && this.may().visit_plan_approval_brisco_app,
  );
  readonly showCampaignActivities = computed(() => this.may().read_active_campaigns_and_activities_dashboard_widgets);
  readonly hasWidgets = computed(() => this.showSFA() || this.showCampaignActivities());

  private readonly accountService = inject(AccountService);
  private readonly appVersionService = inject(AppVersionService);
  private readonly conductor = inject(AppConductor);
  private readonly databaseService = inject(DatabaseService);
  /**
   * Field initializers run in order, so databaseService has to stand above this line.
   */
  protected readonly hasFailed = this.databaseService.hasFailed.asReadonly();
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly overlays = inject(Overlays);
  private readonly router = inject(Router);
  private readonly synchronisationService = inject(SyncService);
  private readonly visitService = inject(VisitService);
  private readonly loads = new LatestLoad();
  private isShown = false;

  constructor() {
    super();
    this.subscribers = (['database:opened', 'sync:finished'] as const).map(name =>
      this.events.subscribe(name, () => this.loadData()),
    );
    // The subscription ends with the page. DestroyRef can be injected here because the constructor
    // runs in an injection context.
    inject(AppStateService)
      .appState$.pipe(takeUntilDestroyed(inject(DestroyRef)))
      .subscribe(state => this.onAppState(state));
  }

  ionViewWillEnter(): void {
    // Set before the load, which returns at once while the flag is false.
    this.isShown = true;
    void this.loadData();
  }

  ionViewWillLeave(): void {
    this.isShown = false;
  }

  /** Below other pages it waits: entering it loads anew. Warehouse users go on to their list once there is one. */
  async loadData(): Promise<void> {
    const user = this.user();
    // User, visibility and database can become ready in any order. Each of the three has a trigger
    // that calls again, so an early return loses nothing.
    if (!user || !this.isShown || !this.databaseService.isConnected()) return;
    // Loads can overlap, since several triggers may fire close together. One that is no longer the
    // latest must not overwrite newer results.
    const isLatest = this.loads.begin();
    const [latestSyncDate, visits] = await Promise.all([
      this.synchronisationService.getLatestSyncDateP(user),
      this.showSFAQuenta() ? this.getDailyEvents(user) : undefined,
    ]);
    // Checked again after the wait: the user may have left meanwhile, and the redirect below would
    // pull them off the other page.
    if (!isLatest() || !this.isShown) return;
    // Without a sync date there is no list yet, so warehouse users stay here for the first sync.
    // replaceUrl keeps the back button from returning to this page, which would send them on
    // again.
    if (latestSyncDate && user.hasPermissions(['transfer_order_tarvik_sfa_app'])) {
      await this.router.navigateByUrl('/warehousing/sap-transfer-order-list', { replaceUrl: true });
      return;
    }
    // An app left open past midnight gets its new date here.
    this.currentDate.set(new Date());
    this.hasSynced.set(!!latestSyncDate);
    this.SFAQuentaAgenda.set(visits);
  }

  protected startAnew(): void {
    location.reload();
  }

  async toQuentaVisitDetail({ uuid, account_name }: AgendaRow): Promise<void> {
    // A visit without an account name is listed but cannot be opened.
    if (account_name) await this.router.navigate(['/sfa-quenta/visit-detail', uuid]);
  }

  async navigateToSfaPage(page: string): Promise<void> {
    await this.router.navigate(['/sfa-quenta', page]);
  }

  /** Its code comes with the first tap, which may come before the database is open. */
  readonly newOrder = oneAtATime(async () => {
    const { NewOrderModal } = await import('../../salesforce/accounts/new-order.modal');
    // This may wait for the database; a false answer ends the tap without a dialog.
    if (await this.conductor.hasOpened()) await this.overlays.open(NewOrderModal);
  });

  async newVersionDownload({ installUrl }: NewVersionInfo): Promise<void> {
    await this.inAppBrowser.openExternal(installUrl);
  }

  private onAppState({ appInfo, deviceInfo, authenticatedUser }: AppState): void {
    // A partial state is ignored until app, device and user are all known.
    if (!appInfo || !deviceInfo || !authenticatedUser) return;
    // User and edition must be set before the loadData call below, which reads both signals as it
    // starts.
    this.user.set(authenticatedUser);
    this.showSFAQuenta.set(appInfo.name === AppName.SFA);
    if (deviceInfo.type !== DeviceType.PHONE) {
      const { name, version, env } = appInfo;
      this.barTitle.set(`${name} ${version} ${env} - user ${authenticatedUser.username}`);
    }
    void this.loadData();
    // Asked on each complete state and not awaited, so a slow server does not hold up the page.
    // The check does not reject, so no catch is needed, and a null answer takes back an earlier
    // offer.
    void this.appVersionService
      .checkForNewVersion({ appInfo, deviceInfo })
      .then(newVersion => this.newVersionInfo.set(newVersion));
  }

  /**
   * Adds the icon to the fetched objects themselves, not to copies.
   */
  private async getDailyEvents(user: User): Promise<AgendaRow[]> {
    const visits: AgendaVisit[] = await this.visitService.findSfaPeriodhAgenda({ date: new Date(), user });
    return visits.map(visit =>
      Object.assign(visit, { subTypeIcon: this.accountService.getSubTypeSfaIcon(visit.account_ocf_account_type_3_id) }),
    );
  }
}
