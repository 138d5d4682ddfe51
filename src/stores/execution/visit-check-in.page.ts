import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import {
  IonButton,
  IonCheckbox,
  IonContent,
  IonFooter,
  IonHeader,
  IonIcon,
  IonSpinner,
  IonToolbar,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { cameraOutline, checkmarkCircle, documentOutline, mapOutline, timeOutline } from 'ionicons/icons';
import { SyncService } from '../../background/sync.service';
import { SyncType } from '../../background/sync-info';
import { localToday, shownTime } from '../../core/dates';
import { environment } from '../../core/environment';
import { oneAtATime } from '../../core/one-at-a-time';
import type { Survey, SurveyResponse } from '../../data/entities/surveys';
import type { Attachment } from '../../data/entities/tasks';
import { isTimeSet, type Visit, VisitStatus } from '../../data/entities/visits';
import { AccountStoreService } from '../../services/accounts/account-store.service';
import { PictureIntake } from '../../services/attachments/picture-intake.service';
import { VisitAttachmentService } from '../../services/attachments/visit-attachment.service';
import { storeJoins, user } from '../../services/common/joins';
import { PictureService } from '../../services/device/picture.service';
import { StoreCheckService } from '../../services/visits/store-check.service';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { BasePage } from '../../ui/base/base-page';
import { CardComponent } from '../../ui/card/card.component';
import { FieldCardComponent, type ShownField } from '../../ui/card/field-card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { ShownValueComponent } from '../../ui/form/shown-value.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { permissions } from '../../ui/permissions/permissions';
import { DataPictureComponent } from '../../ui/picture/data-picture.component';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import { BackButtonComponent } from '../../ui/toolbar/back-button.component';
import { ConfirmStep } from '../location/confirm-step.service';
import { MoveStoreComponent } from '../location/move-store.component';
import { type LocatedStore, StoreLocation } from '../location/store-location';
import { StoreLocationComponent } from '../location/store-location.component';
import { openStoreMap } from '../map/open-store-map';
import { type ShownStore, storeAddress } from '../store-row/store-row.component';
import { StoreVisitSteps } from './store-visit-steps';
import { isTooFar, visitControls } from './visit-state';

type VisitedStore = LocatedStore & ShownStore & { account_type_i18n_key?: string | null };

const TEXTS = 'visitExecution.checkIn';

const field = (name: string, value: ShownField<VisitedStore>['value'], isKey = false): ShownField<VisitedStore> => ({
  label: `${TEXTS}.${name}`,
  value,
  isKey,
  emptyText: 'common.na',
});

/** One visit to a store: there, a photo, the survey, and on to the next. Who approves plans only looks on. */
@Component({
  selector: 'sfa-visit-check-in',
  imports: [
    AppToolbarComponent,
    BackButtonComponent,
    CardComponent,
    DataPictureComponent,
    FieldCardComponent,
    IonButton,
    IonCheckbox,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonSpinner,
    IonToolbar,
    MoveStoreComponent,
    NoticeComponent,
    PageColumnComponent,
    ShownValueComponent,
    StoreLocationComponent,
    TranslatePipe,
  ],
  providers: [StoreLocation, StoreVisitSteps],
  templateUrl: './visit-check-in.page.html',
  styleUrls: ['./visit-check-in.page.css', '../../visits/footer-actions.css'],
})
export class SfaVisitCheckInPage extends BasePage {
  /** Null when the device does not have it. */
  readonly visit = signal<(Visit & { owner_fullname?: string | null }) | null | undefined>(undefined);
  readonly store = signal<VisitedStore | null>(null);
  readonly attachment = signal<Attachment | null>(null);
  readonly surveyResponse = signal<SurveyResponse | null>(null);
  readonly distanceCheckEnabled = signal(environment.gpsConfig.distanceCheck);
  readonly pictureCheckEnabled = signal(true);
  readonly isProduction = environment.production;
  readonly may = permissions(
    'visit_plan_approval_brisco_app',
    'show_force_checkin_button_on_visit_detail_page_brisco_app',
  );
  readonly isManager = computed(() => this.may().visit_plan_approval_brisco_app);
  readonly location = inject(StoreLocation);
  readonly isTooFar = computed(() => isTooFar(this.location.distance()));
  readonly controls = computed(() =>
    visitControls({
      visit: this.visit()!,
      hasPhoto: !!this.attachment(),
      isSurveyComplete: this.surveyResponse()?.complete === 1,
      isManager: this.isManager(),
      mayForce: this.may().show_force_checkin_button_on_visit_detail_page_brisco_app,
      checksDistance: this.distanceCheckEnabled(),
      checksPicture: this.pictureCheckEnabled(),
      isLocated: !!this.location.place(),
      distance: this.location.distance(),
    }),
  );
  /** With its day where that is not today. */
  readonly checkInTime = computed(() => {
    const time = this.visit()?.checkin_datetime;
    return isTimeSet(time) ? shownTime(time).replace(`${localToday()} `, '') : null;
  });
  readonly marks = ['photo', 'survey', 'visit'] as const;
  readonly fields = {
    place: [field('storeNumber', 'smd_id'), field('address', storeAddress)],
    more: [
      field('storeType', 'account_type_i18n_key', true),
      field('contactPerson', 'contact_full_name'),
      field('contactNumber', 'contact_phone'),
      field('dealerName', 'parent_name'),
    ],
  };
  readonly icons = {
    camera: cameraOutline,
    done: checkmarkCircle,
    map: mapOutline,
    missing: documentOutline,
    pending: timeOutline,
  };
  readonly completed = VisitStatus.COMPLETED;

  private readonly checks = inject(StoreCheckService);
  private readonly confirmStep = inject(ConfirmStep);
  private readonly photos = inject(VisitAttachmentService);
  private readonly pictureIntake = inject(PictureIntake);
  private readonly pictures = inject(PictureService);
  private readonly router = inject(Router);
  private readonly steps = inject(StoreVisitSteps);
  private readonly stores = inject(AccountStoreService);
  private readonly syncService = inject(SyncService);
  private readonly uuid = inject(ActivatedRoute).snapshot.paramMap.get('uuid')!;
  private readonly visits = inject(StoreVisitService);
  private storeSurvey: Survey | null = null;
  private isShown = false;

  override ionViewWillEnter(): void {
    this.isShown = true;
    this.cleanSubscribers();
    this.subscribers.push(
      this.events.subscribe('view:update', finished => {
        // What the user does here is on the screen already, so finished uploads need not reload it.
        if (finished?.sync_type === SyncType.FULL && !this.isBusy()) this.refresh();
      }),
    );
    this.refresh();
  }

  ionViewWillLeave(): void {
    this.isShown = false;
    this.cleanSubscribers();
    this.location.stop();
  }

  isBlocked(): boolean {
    return this.syncService.isDbWritingEventsBlocked();
  }

  async getVisit(): Promise<void> {
    const visit = await this.visits.findOneLocalP({ uuid: this.uuid, deleted_at: null }, [
      { ...user('owner', 'owner_id'), columns: ['fullname'] },
    ]);
    const store = visit && (await this.stores.findOneLocalP({ id: visit.account_id, deleted_at: null }, storeJoins));
    if (!store) {
      this.store.set(null);
      this.visit.set(null);
      return;
    }
    const { survey, response } = await this.checks.findSurvey(visit, store);
    this.storeSurvey = survey;
    if (!this.storeSurvey) {
      void this.logger.debug({ store_id: store.id }, "Store doesn't have a survey linked to it.");
    }
    this.attachment.set(await this.checks.findPhoto(visit));
    this.surveyResponse.set(response);
    this.location.store.set(store as VisitedStore);
    this.store.set(store as VisitedStore);
    this.visit.set(visit);
    // Also without a place of the store: a check-in tells where it was.
    const isUnderWay = visit.status_id !== VisitStatus.COMPLETED && !this.isManager();
    if (this.isShown && isUnderWay) this.location.watch();
  }

  openMap(): Promise<void> {
    return openStoreMap(this.overlays, [this.store()!.id]);
  }

  checkIn(): Promise<void> {
    return this.arrive(visit => this.steps.checkIn(visit, { checksDistance: this.distanceCheckEnabled() }));
  }

  readonly forceCheckIn = oneAtATime(async () => {
    if (!(await this.confirmStep.ask(`${TEXTS}.messages.dialog.forceCheckIn`))) return;
    await this.arrive(visit => this.steps.forceCheckIn(visit));
  });

  async checkOut(): Promise<void> {
    const options = { checksDistance: this.distanceCheckEnabled() };
    const isDone = await this.take(
      () => this.controls().checkOut,
      visit => this.steps.checkOut(visit, options),
    );
    if (isDone) this.location.stop();
  }

  readonly takePicture = oneAtATime(async (isRetake?: boolean) => {
    if (!this.pictureCheckEnabled() && !isRetake) return this.navigateToSurvey();
    await this.pictures.takePicture(([uri]) => this.storePicture(uri, !!isRetake));
  });

  async navigateToSurvey(): Promise<void> {
    if (!this.storeSurvey?.uuid) {
      const reason = this.surveyResponse() ? 'surveyReplaced' : 'storeHasNoSurvey';
      this.utility.presentI18nToast(`${TEXTS}.messages.${reason}`, 'danger');
      return;
    }
    const address = [this.storeSurvey.uuid, this.visit()!.id, 'Visit', 'common.back'];
    await this.router.navigate(['/surveys/survey-questions', ...address]);
  }

  private async storePicture(uri: string, isRetake: boolean): Promise<void> {
    await this.attempt(async () => {
      const photo = await this.pictureIntake.replace(this.photos, this.uuid, uri, this.attachment()?.uuid);
      if (!photo) return;
      this.attachment.set(photo);
      if (!isRetake) await this.navigateToSurvey();
    }, 'visit-photo');
  }

  /** The camera follows by itself, unless the user has gone on while the device looked for its place. */
  private async arrive(step: (visit: Visit) => Promise<Visit | undefined>): Promise<void> {
    const isTaken = await this.take(() => !isTimeSet(this.visit()!.checkin_datetime), step);
    if (isTaken && this.isShown) await this.takePicture();
  }

  private refresh(): void {
    void this.attempt(() => this.getVisit(), 'loading-store-visit');
  }

  /** The visit may have been made on another device since it was shown: then nothing is written. */
  private async take(isPossible: () => boolean, step: (visit: Visit) => Promise<Visit | undefined>): Promise<boolean> {
    let isTaken = false;
    await this.perform(async () => {
      await this.getVisit();
      if (!this.visit() || !isPossible()) {
        this.utility.presentI18nToast('visitDetail.message.warning.changedMeanwhile', 'warning');
        return;
      }
      const stored = await step(this.visit()!);
      if (stored) this.visit.update(visit => Object.assign(stored, { owner_fullname: visit?.owner_fullname }));
      isTaken = !!stored;
    }, 'store-visit');
    return isTaken;
  }
}
