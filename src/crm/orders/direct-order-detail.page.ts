import { afterNextRender, Component, computed, inject, Injector, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { add } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { localToday } from '../../core/dates';
import { oneAtATime } from '../../core/one-at-a-time';
import { Translator } from '../../core/translator';
import type { Account } from '../../data/entities/accounts';
import { type DirectOrder, DirectOrderStatus, type Pricelist } from '../../data/entities/orders';
import type { Campaign } from '../../data/entities/surveys';
import type { Rule } from '../../data/sql/rule-query';
import { allOf, among, is, live } from '../../data/sql/rules';
import type { Writable } from '../../data/local-model.service';
import { AccountService } from '../../services/accounts/account.service';
import { related } from '../../services/common/joins';
import { DirectOrderProductService } from '../../services/orders/direct-order-product.service';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { PricelistService } from '../../services/products/pricelist.service';
import { CampaignService } from '../../services/surveys/campaign.service';
import { BasePage } from '../../ui/base/base-page';
import { LatestLoad } from '../../ui/base/latest-load';
import { RecordDraft } from '../../ui/base/record-draft';
import { readRecordParam } from '../../ui/base/record-param';
import { CardComponent } from '../../ui/card/card.component';
import { RecordPageComponent } from '../../ui/card/record-page.component';
import { DateFieldComponent } from '../../ui/form/date-field.component';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { SelectFieldComponent } from '../../ui/form/select-field.component';
import { YesNoFieldComponent } from '../../ui/form/yes-no-field.component';
import type { Choice } from '../../ui/overlay/overlays.service';
import { pickRecord } from '../../ui/pickers/record-picker.modal';
import { accountPicker } from '../../ui/pickers/record-pickers';
import { askBeforeLosing } from '../../ui/unsaved/unsaved-input';
import { OrderLinesComponent } from './order-lines.component';
import type { OrderLine } from './order-totals';
import { ProductsPage } from './products.page';
import { WholesalerContactService } from './wholesaler-contact.service';

type ShownOrder = DirectOrder & Partial<Record<`${'campaign' | 'pricelist' | 'wholesaler'}_name`, string | null>>;

const named = (table: string, alias: string) => ({ ...related(table, alias, `${alias}_id`), columns: ['name'] });
const orderJoins = [named('campaigns', 'campaign'), named('pricelists', 'pricelist'), named('accounts', 'wholesaler')];
const productJoin = {
  ...related('products', 'product', 'product_id'),
  columns: ['name', 'listprice', 'listprice_currency'],
};

const STATUSES = {
  open: DirectOrderStatus.OPEN,
  completed: DirectOrderStatus.COMPLETED,
  orderprocessing: DirectOrderStatus.ORDERPROCESSING,
};

/** What an order names may be over by now and missing among the choices. */
function choices(rows: (Campaign | Pricelist)[], id: number, name?: string | null): Choice<number>[] {
  const offered = rows.map(row => ({ value: row.id!, text: row.name }));
  return !name || rows.some(row => row.id === id) ? offered : [{ value: id, text: name }, ...offered];
}

/** Takes an order for an account, or changes one. Products are stored as they are added, all else by "Save". */
@Component({
  selector: 'page-direct-order-detail',
  imports: [
    CardComponent,
    DateFieldComponent,
    IonButton,
    IonIcon,
    OrderLinesComponent,
    PickFieldComponent,
    RecordPageComponent,
    SelectFieldComponent,
    TranslatePipe,
    YesNoFieldComponent,
  ],
  templateUrl: './direct-order-detail.page.html',
})
export class DirectOrderDetailPage extends BasePage {
  /** Undefined until it is read, null when there is no such account. */
  readonly account = signal<Account | null | undefined>(undefined);
  readonly draft = signal<RecordDraft<ShownOrder> | null | undefined>(undefined);
  readonly isMissing = computed(() => this.account() === null || this.draft() === null);
  readonly lines = signal<OrderLine[]>([]);
  readonly campaigns = signal<Choice<number>[]>([]);
  readonly pricelists = signal<Choice<number>[]>([]);
  override readonly editableMode = signal(true);
  readonly icon = add;
  readonly statuses = signal<Choice<number>[]>([]);

  private readonly accounts = inject(AccountService);
  private readonly campaignService = inject(CampaignService);
  private readonly injector = inject(Injector);
  private readonly orders = inject(DirectOrderService);
  private readonly orderLines = inject(DirectOrderProductService);
  private readonly pricelistService = inject(PricelistService);
  private readonly route = inject(ActivatedRoute);
  private readonly isOpenedInApp = !!inject(Router).lastSuccessfulNavigation();
  private readonly translator = inject(Translator);
  private readonly wholesalerContacts = inject(WholesalerContactService);

  private readonly loads = new LatestLoad();
  private campaignRows: Campaign[] = [];
  private readonly storedQuantities = new Map<string, number>();
  private hasChanged = false;
  /** Of an order that the address does not name. */
  private readonly newUuid = crypto.randomUUID();
  /** What new orders begin with, until they are stored. */
  private readonly fresh = new WeakMap<DirectOrder, Writable<DirectOrder>>();

  constructor() {
    super();
    askBeforeLosing(() => [this.draft()?.changes(this.orders.getTableColumns()) ?? {}, this.editedLines()]);
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.load();
  }

  onCampaignSelect(order: ShownOrder, id: number): void {
    order.campaign_id = id;
    const pricelist = this.campaignRows.find(campaign => campaign.id === id)?.pricelist_id;
    if (pricelist) order.pricelist_id = pricelist;
  }

  async onWholesalerSelect(): Promise<void> {
    const wholesalers = allOf(live(), is('is_wholesaler', 1));
    const wholesaler = await pickRecord(this.overlays, { ...accountPicker, query: wholesalers });
    // The order may have been read anew behind the dialog.
    const order = this.draft()?.record;
    if (!wholesaler || !order) return;
    Object.assign(order, { wholesaler_id: wholesaler.id, wholesaler_name: wholesaler.name });
    this.redraw();
  }

  async onSendToOrderHandlingChange(order: ShownOrder, isWanted: boolean): Promise<void> {
    order.send_to_order_handling = Number(isWanted);
    if (!isWanted || (await this.wholesalerContacts.validateWholesalerEmailContactUsageOrders(order))) return;
    this.utility.presentI18nToast('directOrders.messages.noEmailContactFoundForWholesaler', 'warning');
    // The switch goes back only once it was drawn as the user set it.
    afterNextRender(
      () => {
        order.send_to_order_handling = 0;
        this.redraw();
      },
      { injector: this.injector },
    );
    this.redraw();
  }

  readonly addProduct = oneAtATime(async () => {
    const order = this.draft()?.record;
    if (!order) return;
    const answer = await this.overlays.open(ProductsPage);
    if (!answer?.products.length || (await this.isGone(order))) return;
    const fresh = this.fresh.get(order);
    if (fresh) await this.orders.upsertLocalP(fresh);
    this.fresh.delete(order);
    const link = { direct_order_id: order.id, direct_order_uuid: order.uuid };
    const added = await this.orderLines.upsertLocalP(
      answer.products.map(({ id }) => ({ ...link, product_id: id!, quantity: 1 })),
    );
    this.hasChanged = true;
    const read = await this.readLines(
      among(
        'uuid',
        added.map(({ uuid }) => uuid),
      ),
    );
    const byUuid = new Map(read.map(line => [line.uuid, line]));
    this.loads.cancel();
    this.show([...this.lines(), ...added.map(({ uuid }) => byUuid.get(uuid)!)], read);
  });

  setQuantity({ uuid, quantity }: Pick<OrderLine, 'uuid' | 'quantity'>): void {
    this.lines.update(lines => lines.map(line => (line.uuid === uuid ? { ...line, quantity } : line)));
  }

  async save(): Promise<void> {
    const draft = this.draft();
    if (!draft || this.isBusy()) return;
    await this.perform(async () => {
      if (this.hasInput()) await this.bringBack(draft.record);
      else if (await this.isGone(draft.record)) return;
      const edited = this.editedLines();
      this.hasChanged ||= !!edited.length || draft.hasChanges(this.orders.getTableColumns());
      await draft.save(this.orders);
      this.fresh.delete(draft.record);
      for (const { uuid, quantity } of edited) {
        await this.orderLines.updateLocal(uuid, { quantity });
        this.storedQuantities.set(uuid, quantity);
      }
      if (draft.record.send_to_order_handling && this.hasChanged) await this.handOver(draft.record);
      this.events.publish('direct-orders:changed');
      this.utility.presentI18nToast('directOrders.messages.saved', 'success');
    }, 'direct-order');
    await this.load();
  }

  /** An order that was deleted elsewhere while it was edited returns with its lines, so that nothing entered is lost. */
  private async bringBack({ uuid }: DirectOrder): Promise<void> {
    this.loads.cancel();
    const stored = await this.orders.findOneLocalP({ uuid });
    if (!stored?.deleted_at) return;
    await this.orders.updateLocal(uuid, { deleted_at: null });
    for (const line of this.lines()) await this.orderLines.updateLocal(line.uuid, { deleted_at: null });
  }

  /** What is added to an order that was deleted elsewhere meanwhile would go nowhere: the page says so instead. */
  private async isGone(order: DirectOrder): Promise<boolean> {
    this.loads.cancel();
    if (this.fresh.has(order) || (await this.orders.findOneLocalP({ uuid: order.uuid, deleted_at: null })))
      return false;
    this.lines.set([]);
    this.draft.set(null);
    return true;
  }

  private hasInput(): boolean {
    return !!this.draft()?.hasChanges(this.orders.getTableColumns()) || this.editedLines().length > 0;
  }

  private editedLines(): OrderLine[] {
    return this.lines().filter(({ uuid, quantity }) => quantity !== this.storedQuantities.get(uuid));
  }

  private async handOver(order: DirectOrder): Promise<void> {
    const message = 'Changes on direct order were found and it has send handling order marked as true';
    void this.logger.info({ section: 'direct-order', uuid: order.uuid }, message);
    await firstValueFrom(this.orders.addDirectOrderToHandling(order));
  }

  /** News from a sync never replace what the user is entering. */
  private async load(): Promise<void> {
    if (this.isBusy() || this.hasInput()) return;
    const isLatest = this.loads.begin();
    const account = await readRecordParam(this.route, 'account', this.accounts);
    const order = account?.id ? await this.openOrder(account.id) : null;
    const [campaigns, pricelists, statuses, lines] = await Promise.all([
      this.campaignService.findLocalP(),
      this.pricelistService.findLocalP(),
      this.readStatuses(),
      order ? this.readLines(is('direct_order_uuid', order.uuid)) : [],
    ]);
    if (!isLatest() || this.hasInput()) return;
    this.account.set(account?.id ? account : null);
    this.show(lines);
    if (order) {
      this.campaignRows = campaigns;
      this.campaigns.set(choices(campaigns, order.campaign_id, order.campaign_name));
      this.pricelists.set(choices(pricelists, order.pricelist_id, order.pricelist_name));
      this.statuses.set(statuses);
    }
    this.draft.set(order && new RecordDraft(order));
  }

  /** A new order is stored with its first product or by "Save": one that nobody touched leaves nothing behind. */
  private async openOrder(account_id: number): Promise<ShownOrder | null> {
    const isNamed = this.route.snapshot.queryParamMap.has('directOrder');
    const order = isNamed
      ? await readRecordParam(this.route, 'directOrder', this.orders, orderJoins)
      : ((await this.orders.findOneLocalP({ uuid: this.newUuid }, orderJoins)) ?? undefined);
    if (order === null || order?.deleted_at) return null;
    if (order?.account_id) return order;
    // A link on a foreign page must not order anything.
    if (!this.isOpenedInApp) return null;
    this.hasChanged = true;
    const fresh = {
      ...{ uuid: order?.uuid ?? this.newUuid, account_id, campaign_id: 0, pricelist_id: 0 },
      ...{ order_date: localToday(), status_id: DirectOrderStatus.OPEN },
    };
    const [begun] = this.orders.convertObjectsIntoT([fresh]);
    this.fresh.set(begun, fresh);
    return begun;
  }

  private readStatuses(): Promise<Choice<number>[]> {
    const key = 'stdlistitems.selectiondirectorderstatus.';
    return Promise.all(
      Object.entries(STATUSES).map(async ([name, value]) => ({
        value,
        text: await this.translator.translate(key + name),
      })),
    );
  }

  private readLines(which: Rule): Promise<OrderLine[]> {
    return this.orderLines.findLocalWhereP(allOf(live(), which), [productJoin]);
  }

  private show(lines: OrderLine[], asStored = lines): void {
    for (const { uuid, quantity } of asStored) this.storedQuantities.set(uuid, quantity);
    this.lines.set(lines);
  }
}
