import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { mapOutline } from 'ionicons/icons';
import { DATE_FORMAT, localToday } from '../../core/dates';
import type { Account } from '../../data/entities/accounts';
import type { VisitWithEvent } from '../../services/visits/event-window';
import { StoreVisitService } from '../../services/visits/store-visit.service';
import { BasePage } from '../../ui/base/base-page';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { type Tab, TabBarComponent } from '../../ui/header/tab-bar.component';
import { ListPageComponent } from '../../ui/list/list-page.component';
import type { ListSource } from '../../ui/list/list-source';
import { MemoryList } from '../../ui/list/memory-list';
import { VisitStatusComponent } from '../../visits/visit/visit-status.component';
import { openStoreMap } from '../map/open-store-map';
import { type ShownStore, storeAddress, StoreRowComponent } from '../store-row/store-row.component';
import { OutOfPlanStores } from './out-of-plan-stores';

type View = 'planned' | 'outofplan' | 'past';
type Row = VisitWithEvent | Account;

const textOf = (visit: VisitWithEvent): string => {
  const store = visit as ShownStore;
  return [store.account_name, storeAddress(store), store.contact_full_name].join('\n');
};

/** The store visits of a day, and those of the last week that wait for their check-out. */
@Component({
  selector: 'sfa-visit-execution',
  imports: [
    DateFieldComponent,
    IonButton,
    IonIcon,
    ListPageComponent,
    StoreRowComponent,
    TabBarComponent,
    TranslatePipe,
    VisitStatusComponent,
  ],
  providers: [OutOfPlanStores],
  templateUrl: './visit-execution.page.html',
  styleUrl: './visit-execution.page.css',
  host: { '(document:visibilitychange)': 'beginDay()' },
})
export class SfaVisitExecutionPage extends BasePage {
  readonly today = signal(localToday());
  readonly selectedDate = signal(localToday());
  readonly maxDate = computed(() => dayjs(this.today()).add(1, 'year').format(DATE_FORMAT));
  readonly viewType = signal<View>('planned');
  readonly tabs: Tab<View>[] = [
    { value: 'planned', text: 'visitExecution.planned' },
    { value: 'outofplan', text: 'visitExecution.outOfPlan' },
    { value: 'past', text: 'visitExecution.pastIncomplete' },
  ];
  readonly icons = { map: mapOutline };
  readonly visits = new MemoryList<VisitWithEvent>(() => this.readVisits(), textOf);
  readonly list = computed((): ListSource<Row> => (this.viewType() === 'outofplan' ? this.stores : this.visits));
  /** Only the visits of today and those left open can be done. */
  readonly canOpen = computed(
    () => this.viewType() === 'past' || (this.viewType() === 'planned' && this.selectedDate() === this.today()),
  );

  private readonly router = inject(Router);
  private readonly storeVisits = inject(StoreVisitService);
  private readonly stores = inject(OutOfPlanStores);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.getVisits();
  }

  /** A visit may go on while its list shows. Stores stay where the user reads them. */
  override updatePageContent(): void {
    if (this.viewType() !== 'outofplan') void this.visits.reload();
  }

  /** Who left the app open overnight wants his new day. */
  beginDay(): void {
    if (localToday() !== this.today()) void this.getVisits();
  }

  async getVisits(): Promise<void> {
    const today = localToday();
    if (this.selectedDate() < today) this.selectedDate.set(today);
    this.today.set(today);
    if (this.viewType() !== 'outofplan') return this.visits.reload();
    const planned = await this.storeVisits.findLocalByDate(this.selectedDate());
    this.stores.planned = planned.map(({ account_id }) => account_id);
    await this.stores.reload();
  }

  async selectDay(day: string): Promise<void> {
    this.selectedDate.set(day);
    await this.getVisits();
  }

  /** The search goes on in the other list. */
  async visitTypeSelected(view: View): Promise<void> {
    const { searchTerm } = this.list();
    this.viewType.set(view);
    this.visits.rows.set(undefined);
    this.stores.searchTerm = searchTerm;
    this.visits.search(searchTerm);
    await this.getVisits();
  }

  async navigateToVisitDetail(row: Row): Promise<void> {
    const hasStore = this.viewType() === 'past' || !!(row as ShownStore).account_uuid;
    if (this.canOpen() && hasStore) await this.router.navigate(['/sfa/visit-execution/visit-detail', row.uuid]);
  }

  openMap(): Promise<void> {
    const ids =
      this.viewType() === 'outofplan'
        ? this.stores.dataSet().map(({ id }) => id)
        : (this.visits.rows() ?? []).map(({ account_id }) => account_id);
    return openStoreMap(this.overlays, ids);
  }

  private readVisits(): Promise<VisitWithEvent[]> {
    return this.viewType() === 'past'
      ? this.storeVisits.findLeftOpen(this.today())
      : this.storeVisits.findLocalByDate(this.selectedDate());
  }
}
