import { computed, Injectable, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { skip } from 'rxjs';
import { SingleEntitySyncService } from '../background/single-entity-sync.service';
import { SyncType } from '../background/sync-info';
import { SyncService } from '../background/sync.service';
import { utcNow } from '../core/dates';
import { environment } from '../core/environment';
import type { EndedSync } from '../core/event-payloads';
import { Events } from '../core/events';
import { Feedback } from '../core/feedback';
import { LoggerService } from '../core/logger.service';
import { userKey } from '../core/signed-in-user';
import { DatabaseService } from '../data/database.service';
import type { User } from '../data/entities/accounts';
import { QueueJobPriority } from '../data/entities/system';
import { allOf, is, live, where } from '../data/sql/rules';
import { KeyValueStorage } from '../platform/key-value-storage';
import { DirectOrderApprovalService } from '../services/approvals/direct-order-approval.service';
import { RestoredPictures } from '../services/device/restored-pictures.service';
import { StdListService } from '../services/standard-lists/std-list.service';
import { ProductCatalogService } from '../services/specifications/product-catalog.service';
import type { DgsError } from '../services/specifications/reports/dgs-error';
import { SpecificationReportService } from '../services/specifications/reports/specification-report.service';
import { SpecificationService } from '../services/specifications/specification.service';
import { type AppInfo, AppName, AppStateService } from '../services/users/app-state.service';
import { AuthService } from '../services/users/auth.service';
import { CurrentUser } from '../services/users/current-user';
import { UserService } from '../services/users/user.service';
import { VisitService } from '../services/visits/visit.service';
import { JobQueueService } from '../sync/job-queue/job-queue.service';
import { Overlays } from '../ui/overlay/overlays.service';
import { SIGNING_OUT } from './auth.guard';
import { autoSyncIsDue } from './auto-sync';
import { DatabaseRecovery } from './database-recovery';
import { LanguageService } from './language.service';
import { ItemTexts } from './item-texts';
import { crmMenu, type MenuProperties, salesForceMenu, visibleItems } from './menu/menu-items';
import { SignInExpiry } from './sign-in-expiry';

const DELETIONS_PERIOD = 60_000;
const DELETIONS_JOB = 'fetch_remote_deleted_objects';
const APPROVALS_PERIOD = 180_000;

/** Answers the app's events: signs users in and out, opens their data and asks for background work. */
@Injectable({ providedIn: 'root' })
export class AppConductor {
  private readonly events = inject(Events);
  private readonly logger = inject(LoggerService);
  private readonly feedback = inject(Feedback);
  private readonly storage = inject(KeyValueStorage);
  private readonly router = inject(Router);
  private readonly databaseService = inject(DatabaseService);
  private readonly appStateService = inject(AppStateService);
  private readonly authService = inject(AuthService);
  private readonly userService = inject(UserService);
  private readonly productCatalogService = inject(ProductCatalogService);
  private readonly specificationService = inject(SpecificationService);
  private readonly reportService = inject(SpecificationReportService);
  private readonly orderApprovalService = inject(DirectOrderApprovalService);
  private readonly visitService = inject(VisitService);
  private readonly synchronisationService = inject(SyncService);
  private readonly singleEntitySyncService = inject(SingleEntitySyncService);
  private readonly jobQueueService = inject(JobQueueService);
  private readonly languageService = inject(LanguageService);
  private readonly itemTexts = inject(ItemTexts);
  private readonly stdListService = inject(StdListService);
  private readonly overlays = inject(Overlays);
  private readonly restoredPictures = inject(RestoredPictures);
  private readonly signInExpiry = inject(SignInExpiry);
  private readonly databaseRecovery = inject(DatabaseRecovery);
  private readonly currentUser = inject(CurrentUser);
  private opening?: Promise<void>;

  readonly authenticatedUser = this.currentUser.user;
  readonly hasInternetConnection = signal(this.appStateService.state.hasInternetConnection);
  readonly appInfo = signal<AppInfo | null>(null);
  /** A full sync is queued or a long sync runs. Uploads of single records keep nobody from asking for one. */
  readonly lockSyncButton = signal(false);
  readonly menuProperties = signal<MenuProperties>({ isManager: false });
  readonly menuItems = computed(() => {
    const [user, appInfo] = [this.authenticatedUser(), this.appInfo()];
    if (!user || !appInfo) return [];
    return visibleItems(appInfo.name === AppName.SFA ? salesForceMenu : crmMenu, user, this.menuProperties());
  });

  async initializeApp(): Promise<void> {
    this.appStateService.appInfo$.subscribe(appInfo => this.appInfo.set(appInfo));
    // The first value only says how the app started, which is no news to the user.
    this.appStateService.hasInternetConnection$.pipe(skip(1)).subscribe(connected => this.onConnection(connected));
    this.events.subscribe('lang:changed', code => this.languageService.setLocaleData(code));
    this.events.subscribe('sync:trigger', () => this.sync());
    this.events.subscribe('sync:started', payload => {
      if (payload?.sync_type !== SyncType.SINGLE_ENTITY) this.lockSyncButton.set(true);
    });
    this.events.subscribe('logout:trigger', () => this.logout());
    this.events.subscribe('request:unauthorized', () => this.authenticatedUser() && this.signInExpiry.check());
    this.events.subscribe('sync:finished', payload => this.onSyncFinished(payload));
    this.events.subscribe('user:logged', user => (this.opening = this.onUserLogged(user)));
    this.events.subscribe('user:updated', user => this.onUserUpdated(user));
    this.events.subscribe('database:opened', () => this.onDatabaseOpened());
    this.events.subscribe('database:damaged', error => this.databaseRecovery.offer(this.authenticatedUser()!, error));
    this.events.subscribe('report:failed', dgsError => this.showReportFailure(dgsError));
    for (const name of ['database:opened', 'standard-lists:stored'] as const) {
      this.events.subscribe(name, () => this.loadItemTexts());
    }
    void this.restoredPictures.listen();
    await this.checkForUserLogged();
  }

  async checkForUserLogged(): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    if (user) this.events.publish('user:logged', user);
    else await this.router.navigateByUrl('/login');
  }

  async updateUserInfo(user: User): Promise<void> {
    await this.languageService.loadLanguage(user);
    await this.languageService.loadCalendarLanguage(user);
  }

  async openDatabase(user: User): Promise<void> {
    // The system may have cleared the app's files, or the app ended while it erased them.
    if (!(await this.databaseService.hasDatabase(user.username))) await this.synchronisationService.forgetSyncs(user);
    if (user.hasPermissions(['specification_management_brisco_app'])) {
      await this.productCatalogService.getProductCatalogDatabase(user.username);
    } else {
      await this.databaseService.openDatabase(user.username);
    }
    const latestSyncDate = await this.synchronisationService.getLatestSyncDateP(user);
    void this.logger.debug({ section: 'app-init', latest_sync_date: latestSyncDate }, 'Latest sync date');
    if (!latestSyncDate) await this.sync();
  }

  /** Settles when the user's database is open, or could not be opened. */
  async hasOpened(): Promise<boolean> {
    await Promise.all([this.opening, this.currentUser.loaded]);
    return this.databaseService.isConnected();
  }

  async sync(force = false): Promise<void> {
    if (this.signInExpiry.isExpired) return this.signInExpiry.ask();
    const stored = await this.jobQueueService.findLocalWhereP(allOf(where('name', 'like', 'normal_sync%')));
    if (stored.length) {
      this.lockSyncButton.set(true);
      if (force) await this.jobQueueService.restart();
      return;
    }
    const text = this.jobQueueService.pendingJobs > 0 ? 'syncWillStartASAP' : 'syncIsRunningOnBackground';
    if (!this.lockSyncButton() && !(await this.queueFullSync())) return;
    this.feedback.presentI18nToast(`synchronisation.message.info.${text}`, 'success');
  }

  /** On a full disk nothing is queued, and the user may ask again. */
  private async queueFullSync(): Promise<boolean> {
    this.lockSyncButton.set(true);
    try {
      await this.jobQueueService.push({
        name: 'normal_sync',
        event: 'fullSync',
        eventParams: {},
        priority: QueueJobPriority.HIGH,
      });
      return true;
    } catch (error) {
      this.lockSyncButton.set(false);
      await this.feedback.handleError(error, 'sync');
      return false;
    }
  }

  /** The page goes first: it may still have something to store, or ask the user to stay. */
  async logout(): Promise<void> {
    try {
      if (!(await this.router.navigateByUrl('/login', { info: SIGNING_OUT }))) return;
      await this.authService.logout();
      this.events.publish('logout:finished');
    } catch (error) {
      await this.feedback.handleError(error, 'logout');
    }
  }

  async loadCustomCheckValues(): Promise<void> {
    const manager = this.authenticatedUser();
    if (!manager) return;
    const team = await this.userService.countWhereP(allOf(live(), is('manager_id', manager.id)));
    this.menuProperties.set({ isManager: team > 0 });
  }

  /** Goes on with a check for remote deletions that the user has started, one step a job. */
  async continueDeletionCheck(): Promise<void> {
    const user = await this.authService.getAuthenticatedUserP();
    const step = user && (await this.storage.get<string>(userKey(user.username, 'todelete.tmp')));
    if (step === null || (await this.jobQueueService.isOnQueue(DELETIONS_JOB))) return;
    await this.jobQueueService.dispatch({
      name: DELETIONS_JOB,
      event: 'removeRemoteDeletedObjectsLocaly',
      eventParams: { index: parseInt(step, 10) },
      maxRetries: 1,
    });
  }

  async checkOrdersInApproval(): Promise<void> {
    const orders = this.orderApprovalService;
    if (orders.checkLockAutoSyncExpired() && (await orders.countInApprovalOrders())) {
      await this.askForDecisions('in_approve_orders_update', 'checkForApprovalDirectOrders');
    }
  }

  async checkReportsInApproval(): Promise<void> {
    const reports = this.reportService;
    if (reports.checkLockAutoSyncExpired() && (await reports.countInApprovalReports())) {
      await this.askForDecisions('in_approve_reports_update', 'checkForApprovalSpecificationReports');
    }
  }

  /** One waiting job is enough. */
  private async askForDecisions(name: string, event: string): Promise<void> {
    if (await this.jobQueueService.isOnQueue(name)) return;
    await this.jobQueueService.dispatch({ name, event, eventParams: { uiFeedback: true } });
  }

  private async onUserLogged(user: User): Promise<void> {
    void this.logger.debug({ username: user.username, uuid: user.uuid }, 'User logged in');
    const latestSyncDate = await this.synchronisationService.getLatestSyncDateP(user);
    await this.updateUserInfo(user);
    const overlay = latestSyncDate
      ? null
      : this.feedback.presentI18nLoadingP('authentication.message.info.dataLoading');
    try {
      await this.openDatabase(user);
    } catch (error) {
      void this.databaseRecovery.offer(user, error);
    } finally {
      await (await overlay)?.dismiss();
    }
  }

  private async loadItemTexts(): Promise<void> {
    const items = await this.stdListService.findLocalWhereP({ ...allOf(), selection: ['i18n_key', 'value'] });
    const names = new Map<string, string>();
    // Names in Chinese letters share a key, which then tells none of them.
    for (const { i18n_key: key, value } of items) {
      if (key) names.set(key, (names.get(key) ?? value) === value ? value : key);
    }
    this.itemTexts.names.set(names);
  }

  private async onUserUpdated(user: User): Promise<void> {
    void this.logger.debug({ username: user.username, uuid: user.uuid }, 'User info updated');
    await this.updateUserInfo(user);
  }

  private async onDatabaseOpened(): Promise<void> {
    const latestSyncDate = await this.synchronisationService.getLatestSyncDateP(this.authenticatedUser() ?? undefined);
    if (environment.production && autoSyncIsDue(latestSyncDate, utcNow())) {
      void this.logger.debug({ section: 'auto-sync' }, 'Auto Sync started');
      void this.sync();
    }
    await this.loadCustomCheckValues();
    setInterval(() => this.checkOrdersInApproval(), APPROVALS_PERIOD);
    setInterval(() => this.checkReportsInApproval(), APPROVALS_PERIOD);
    setInterval(() => this.continueDeletionCheck(), DELETIONS_PERIOD);
    await this.jobQueueService.boot(this.singleEntitySyncService);
  }

  /** Reports are made in the background: the user may be anywhere by now. */
  private async showReportFailure(dgsError: DgsError): Promise<void> {
    const { ReportErrorsModal } = await import('../specifications/reports/report-errors.modal');
    await this.overlays.open(ReportErrorsModal, { dgsError });
  }

  private async onSyncFinished(payload?: EndedSync): Promise<void> {
    this.specificationService.setAllSpecificationSyncStatus();
    if (payload?.sync_type !== SyncType.SINGLE_ENTITY) this.lockSyncButton.set(false);
    void this.loadCustomCheckValues();
    await this.visitService.updateIncorrectDraftVisitsStatus(rows =>
      this.jobQueueService.create(this.visitService, rows),
    );
  }

  private onConnection(connected: boolean): void {
    this.hasInternetConnection.set(connected);
    if (this.jobQueueService.hasStarted) {
      if (!connected) this.jobQueueService.pause();
      else if (!this.signInExpiry.isExpired) this.jobQueueService.resume();
    }
    const text = connected ? 'hasConnection' : 'noConnection';
    this.feedback.presentI18nToast(`message.info.internet.${text}`, undefined, false);
  }
}
