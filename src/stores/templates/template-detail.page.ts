import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { SyncService } from '../../background/sync.service';
import { VisitPlanTemplate } from '../../data/entities/visits';
import { allOf, among, live } from '../../data/sql/rules';
import { AccountStoreService } from '../../services/accounts/account-store.service';
import { storeJoins } from '../../services/common/joins';
import { VisitPlanTemplateService } from '../../services/visits/visit-plan-template.service';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { RecordDraft } from '../../ui/base/record-draft';
import { CardComponent } from '../../ui/card/card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { TextFieldComponent } from '../../ui/form/text-field.component';
import { TabBarComponent } from '../../ui/header/tab-bar.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { AppToolbarComponent } from '../../ui/toolbar/app-toolbar.component';
import { BackButtonComponent } from '../../ui/toolbar/back-button.component';
import { SfaAddStoreComponent } from '../pickers/add-store.modal';
import { OrderedStoresComponent } from '../store-row/ordered-stores.component';
import type { GuardedPage } from './can-leave-page.guard';
import { inOrderOf, type TemplateStore } from './template-stores';
import { WEEKDAYS } from './weekdays';

function newTemplate(): VisitPlanTemplate {
  const template = new VisitPlanTemplate();
  template.weekdays = WEEKDAYS.map(({ value }) => ({ weekday: value, account_ids: [] }));
  return template;
}

/** The stores of each weekday of one template. It is stored when the page or the app is left. */
@Component({
  selector: 'template-detail',
  imports: [
    AppToolbarComponent,
    BackButtonComponent,
    CardComponent,
    FormModeDirective,
    IonContent,
    IonHeader,
    NoticeComponent,
    OrderedStoresComponent,
    PageColumnComponent,
    TabBarComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <app-toolbar [title]="'templateList.detail.label' | translate">
        <back-button t-back-button slot="start" href="/sfa/template-list" [text]="'templateList.label' | translate" />
      </app-toolbar>
      <app-tab-bar [tabs]="weekdays" [value]="weekday()" (valueChange)="selectWeekday($event)" />
    </ion-header>
    <ion-content>
      @if (draft(); as draft) {
        <app-page-column>
          <app-card [formMode]="!isBlocked()">
            <app-text-field
              [label]="'templateList.form.templateName' | translate"
              [value]="draft.record.name"
              (valueChange)="draft.record.name = $event"
            />
          </app-card>
          <app-ordered-stores
            goneText="templateList.invalidStore"
            [stores]="stores()"
            [canEdit]="!isBlocked()"
            (add)="addStore()"
            (removed)="deleteStore($event)"
            (reordered)="setStores($event)"
          />
        </app-page-column>
      } @else if (isMissing()) {
        <app-notice [text]="'common.recordMissing' | translate" />
      }
    </ion-content>
  `,
  host: { '(document:visibilitychange)': 'keep()' },
})
export class TemplateDetailPage extends BasePage implements GuardedPage {
  /** Undefined until it is read, null when it is not on the device. */
  readonly draft = signal<RecordDraft<VisitPlanTemplate> | null | undefined>(undefined);
  readonly isMissing = computed(() => this.draft() === null);
  /** Monday is 1. */
  readonly weekday = signal(1);
  readonly stores = signal<TemplateStore[] | undefined>(undefined);
  readonly weekdays = WEEKDAYS;

  private readonly accounts = inject(AccountStoreService);
  private readonly syncService = inject(SyncService);
  private readonly templates = inject(VisitPlanTemplateService);
  private readonly loads = new LatestLoad();
  private readonly uuid = inject(ActivatedRoute).snapshot.paramMap.get('uuid');
  private storing: Promise<void> = Promise.resolve();

  constructor() {
    super();
    this.load().catch((error: unknown) => this.handleError(error, 'loading-visit-plan-template'));
  }

  /** What is being edited stays as it is, whatever a sync brings. */
  override updatePageContent(): void {}

  async load(): Promise<void> {
    const template = this.uuid
      ? await this.templates.findOneLocalP({ uuid: this.uuid, deleted_at: null })
      : newTemplate();
    this.draft.set(template && new RecordDraft(template));
    await this.getStores();
  }

  isBlocked(): boolean {
    return this.syncService.isDbWritingEventsBlocked();
  }

  selectWeekday(weekday: number): void {
    this.weekday.set(weekday);
    this.stores.set(undefined);
    this.getStores().catch((error: unknown) => this.handleError(error, 'loading-visit-plan-template'));
  }

  async getStores(): Promise<void> {
    const isLatest = this.loads.begin();
    const day = this.draft()?.record.weekdays.find(({ weekday }) => weekday === this.weekday());
    const ids = day?.account_ids ?? [];
    const found = await this.accounts.findLocalWhereP(allOf(live(), among('id', ids)), storeJoins);
    if (isLatest()) this.stores.set(inOrderOf(ids, found));
  }

  async addStore(): Promise<void> {
    // The day may have been chosen just now.
    if (!this.stores()) await this.getStores();
    const stores = this.stores() ?? [];
    const visitPlanStores = stores.map(({ id }) => id);
    const added = await this.overlays.open(SfaAddStoreComponent, { visitPlanStores }, 'bigger-modal');
    if (added) this.setStores([...stores, ...added]);
  }

  deleteStore({ id }: TemplateStore): void {
    this.setStores(this.stores()!.filter(store => store.id !== id));
  }

  setStores(stores: TemplateStore[]): void {
    const template = this.draft()!.record;
    const account_ids = stores.map(({ id }) => id!);
    const weekday = this.weekday();
    const former = template.weekdays.find(day => day.weekday === weekday);
    const others = template.weekdays.filter(day => day.weekday !== weekday);
    template.weekdays = [...others, { ...former, weekday, account_ids }].sort((a, b) => a.weekday - b.weekday);
    this.stores.set(stores);
  }

  /** Stored before the page goes: a log-out closes the database right after. */
  async canLeavePage(): Promise<boolean> {
    if (!this.draft()) return true;
    if (!this.isComplete()) return this.utility.confirm('templateList.message.dialog.leavePage');
    await this.store();
    return true;
  }

  /** Many apps that go to the background are ended there. */
  keep(): void {
    if (this.draft() && this.isComplete()) void this.store();
  }

  private isComplete(): boolean {
    const { name, store_amount } = this.draft()!.record;
    return !!name && store_amount > 0;
  }

  /** One after the other, so that a new template is made once. */
  private store(): Promise<void> {
    return (this.storing = this.storing.then(() =>
      this.attempt(async () => {
        await this.draft()!.save(this.templates);
        this.events.publish('visit-template:upserted');
      }, 'saving-visit-plan-template'),
    ));
  }
}
