import { computed, inject, Injectable, signal } from '@angular/core';
import { Events } from '../../core/events';
import { LoggerService } from '../../core/logger.service';
import { DirectOrder, type DirectOrderProduct, type PricingRule } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { toEntity } from '../../data/entity-copy';
import type { Writable } from '../../data/local-model.service';
import { AccountAccountGroupService } from '../../services/accounts/account-account-group.service';
import { allOf, is, live } from '../../data/sql/rules';
import { DirectOrderProductService } from '../../services/orders/direct-order-product.service';
import { DirectOrderService } from '../../services/orders/direct-order.service';
import { PricingRuleCalculationService } from '../../services/products/pricing-rule-calculation.service';
import { ProductProductColorService } from '../../services/products/product-product-color.service';
import { CurrentUser } from '../../services/users/current-user';
import { JobQueueService } from '../../sync/job-queue/job-queue.service';
import { LatestLoad } from '../../ui/base/latest-load';
import { UtilityService } from '../../ui/feedback/utility.service';
import { permissions } from '../../ui/permissions/permissions';
import { lineJoins, type OrderDetail, orderJoins } from './order-joins';
import {
  addMoney,
  changeLine,
  type ChosenProduct,
  colorPrompt,
  duplicateLines,
  hasWrongQuantity,
  lacksColor,
  newLine,
  type OrderLine,
  totalBeforeDiscount,
  totalWeight,
} from './order-lines';

const NEWEST_FIRST = { sort: 'created_at', order: 'DESC' } as const;

const uploadOptions = (updateView: boolean) => ({ eventParams: { options: { updateView, syncProducts: true } } });

/** What can be changed of a line that is stored. */
const changeable = ({
  uuid,
  quantity,
  user_discount_percentage,
  total_discount_percentage,
  product_color_id,
}: OrderLine) => ({ uuid, quantity, user_discount_percentage, total_discount_percentage, product_color_id });

/**
 * The order that is open, its lines and all that changes them. A change shows at once and is stored; taps that come
 * while one is being stored follow together, and everything that reads or sends the order waits for them.
 */
@Injectable()
export class OrderEditor {
  readonly may = permissions(
    'order_detail_product_show_discount_tarvik_sfa_app',
    'order_discount_tarvik_sfa_app',
    'order_detail_header_ship_to_tarvik_sfa_app',
  );
  /** Undefined until it is read, null when it is not on the device. */
  readonly order = signal<OrderDetail | null | undefined>(undefined);
  /** The newest first. */
  readonly products = signal<OrderLine[]>([]);
  /** No sync is at work on the order. */
  readonly isModelEditable = signal(true);
  /** The user is asked whether a product is to go. */
  readonly asksForRemoval = signal(false);

  readonly isOpen = computed(() => this.order()?.approval_status_id === ApprovalStatus.OPEN);
  readonly canChange = computed(() => this.isOpen() && this.isModelEditable());
  readonly weight = computed(() => totalWeight(this.products()));
  readonly listTotal = computed(() => totalBeforeDiscount(this.products()));
  readonly duplicateProducts = computed(() => duplicateLines(this.products()));
  readonly lacksAddress = computed(
    () => this.may().order_detail_header_ship_to_tarvik_sfa_app && !this.order()?.delivery_address_id,
  );
  readonly showTotalBeforeDiscount = computed(
    () => Number(this.listTotal().toFixed(2)) > Number(Number(this.order()?.price ?? 0).toFixed(2)),
  );
  readonly isSubmitBlocked = computed(
    () =>
      !this.products().length ||
      this.asksForRemoval() ||
      this.lacksAddress() ||
      this.duplicateProducts().size > 0 ||
      this.products().some(line => hasWrongQuantity(line) || lacksColor(line)),
  );

  private readonly orders = inject(DirectOrderService);
  private readonly lines = inject(DirectOrderProductService);
  private readonly accountGroups = inject(AccountAccountGroupService);
  private readonly pricingRules = inject(PricingRuleCalculationService);
  private readonly productColors = inject(ProductProductColorService);
  private readonly jobQueue = inject(JobQueueService);
  private readonly utility = inject(UtilityService);
  private readonly logger = inject(LoggerService);
  private readonly events = inject(Events);

  private readonly user = inject(CurrentUser).user;
  private readonly loads = new LatestLoad();
  private readonly unsaved = new Set<string>();
  private writing: Promise<void> = Promise.resolve();
  /** Counts the changes, so that a load can tell whether it has read them all. */
  private changes = 0;
  private needsSync = false;
  private readonly upload = this.jobQueue.holdUploads();
  private isFlushDue = false;

  /** Products that cannot be ordered once more, as they have no other colour. */
  completeProducts(): number[] {
    const complete = this.products().filter(line => line.color_prompt_visibility !== 'showdropdown');
    return complete.map(({ product_id }) => product_id);
  }

  async load(uuid: string): Promise<void> {
    const isNewest = this.loads.begin();
    for (;;) {
      await this.flush();
      const seen = this.changes;
      const [order, lines] = await Promise.all([this.readOrder(uuid), this.readLines(uuid)]);
      if (!isNewest()) return;
      if (seen !== this.changes) continue;
      this.order.set(order);
      this.products.set(lines);
      return;
    }
  }

  /** The line as it is by now: two quick taps come before it is drawn anew. */
  latest(line: OrderLine): OrderLine {
    return this.products().find(({ uuid }) => uuid === line.uuid) ?? line;
  }

  /** Quantity and discount; the order's total follows by the difference. */
  change(shown: OrderLine, changes: Partial<OrderLine>): void {
    const line = this.latest(shown);
    const changed = changeLine(line, changes);
    this.products.update(lines => lines.map(each => (each.uuid === line.uuid ? changed : each)));
    this.addToTotal(changed.total_price - line.total_price);
    this.unsaved.add(line.uuid);
    if (this.isFlushDue) return;
    this.isFlushDue = true;
    this.flush().catch(error => this.utility.handleError(error));
  }

  /** Stores what waits. What could not be stored waits on. */
  flush(): Promise<void> {
    return this.write(async () => undefined);
  }

  /** Asked once a dialog has closed: the order may have been decided behind it. */
  isStillOpen(): boolean {
    if (!this.isOpen()) this.utility.presentI18nToast('orderDetail.message.warning.orderNotOpen', 'warning');
    return this.isOpen();
  }

  async addProducts(chosen: ChosenProduct[]): Promise<void> {
    await this.flush();
    const order = this.order()!;
    const [rules, colors] = await Promise.all([
      this.findRules(chosen, order.account_id),
      this.productColors.findProductColorIds(chosen.map(({ id }) => id!)),
    ]);
    const added = chosen.map(product => {
      const rule = rules?.get(product.id);
      const line = newLine(product, rule, colors.get(product.id!));
      this.logDiscount(order, line, rule);
      return Object.assign(line, { direct_order_id: order.id, direct_order_uuid: order.uuid });
    });
    const sum = added.reduce((total, line) => total + line.total_price, 0);
    await this.write(async () => {
      await this.storeLines(lines => lines.storeWithTotal(added, this.totalWith(sum)));
      this.addToTotal(sum);
    });
    await this.load(order.uuid);
  }

  remove({ uuid }: OrderLine): Promise<void> {
    return this.write(async () => {
      const line = this.products().find(each => each.uuid === uuid);
      if (!line) return;
      const others = this.products().filter(each => each !== line);
      // What the server rounded must not remain as the price of nothing.
      const change = others.length ? -line.total_price : -(this.order()!.price ?? 0);
      await this.storeLines(lines => lines.removeWithTotal(line, this.totalWith(change)));
      this.products.update(lines => lines.filter(each => each.uuid !== uuid));
      this.addToTotal(change);
    });
  }

  /** Columns of the order itself, with what the page shows for them. */
  async update(changes: Writable<DirectOrder>, shown: Partial<OrderDetail> = {}): Promise<void> {
    await this.flush();
    const order = this.order()!;
    const stored = await this.upload.together(async step => {
      await step.upload(order);
      return step.join(this.orders).updateLocal(order.uuid, changes);
    });
    this.needsSync = true;
    if (!stored) return;
    this.show({ ...changes, ...shown } as Partial<OrderDetail>);
  }

  async deleteOrder(): Promise<void> {
    this.unsaved.clear();
    await this.writing.catch(() => undefined);
    await this.jobQueue.remove(this.orders, this.order()! as DirectOrder, uploadOptions(false));
    this.order.set(null);
    this.needsSync = false;
    await this.upload.drop();
  }

  /** Sends what was changed since the page was opened. */
  async leave(): Promise<void> {
    try {
      await this.flush();
      // The page behind may have been read before the last of it was stored.
      if (this.needsSync) this.events.publish('view:update');
    } catch (error) {
      await this.utility.handleError(error);
    }
    const order = this.order();
    if (!this.needsSync || !order) return;
    this.needsSync = false;
    const isRequest = !!order.request_approval || !!order.request_cancellation;
    if (this.isOpen() || order.request_cancellation) await this.upload.send(uploadOptions(isRequest));
    await this.upload.drop();
  }

  private async readOrder(uuid: string): Promise<OrderDetail | null> {
    return (await this.orders.findOneLocalP({ uuid, deleted_at: null }, orderJoins)) as OrderDetail | null;
  }

  private async readLines(uuid: string): Promise<OrderLine[]> {
    const query = { ...allOf(live(), is('direct_order_uuid', uuid)), orderBy: NEWEST_FIRST };
    const lines = (await this.lines.findLocalWhereP(query, lineJoins)) as OrderLine[];
    const colors = await this.productColors.findProductColorIds(lines.map(({ product_id }) => product_id));
    for (const line of lines) line.color_prompt_visibility = colorPrompt(colors.get(line.product_id));
    return lines;
  }

  /** Users who are shown no discounts order at list prices. */
  private async findRules(products: ChosenProduct[], accountId: number) {
    if (!this.may().order_detail_product_show_discount_tarvik_sfa_app) return undefined;
    const accountGroupId = await this.accountGroups.findGroupIdByAccount(accountId);
    return this.pricingRules.getPricingRules(products, { accountId, accountGroupId });
  }

  /** One after the other, each after the changes that wait: every write stores the total as it has become by then. */
  private write(work: () => Promise<void>): Promise<void> {
    const write = () => this.writeUnsaved().then(work);
    return (this.writing = this.writing.then(write, write));
  }

  private totalWith(change: number): Pick<DirectOrder, 'uuid' | 'price'> {
    const { uuid, price } = this.order()!;
    return { uuid, price: addMoney(price, change) };
  }

  private async writeUnsaved(): Promise<void> {
    this.isFlushDue = false;
    const uuids = [...this.unsaved];
    if (!uuids.length) return;
    this.unsaved.clear();
    const changed = this.products().filter(({ uuid }) => uuids.includes(uuid));
    const { uuid, price } = this.order()!;
    try {
      await this.storeLines(lines => lines.storeWithTotal(changed.map(changeable), { uuid, price }));
    } catch (error) {
      for (const each of uuids) this.unsaved.add(each);
      throw error;
    }
  }

  private addToTotal(change: number): void {
    this.changes++;
    this.needsSync = true;
    this.show({ price: addMoney(this.order()!.price, change) });
  }

  private async storeLines(store: (lines: DirectOrderProductService) => Promise<void>): Promise<void> {
    await this.upload.together(async step => {
      await step.upload(this.order()!);
      await store(step.join(this.lines));
    });
    this.needsSync = true;
  }

  private show(changes: Partial<OrderDetail>): void {
    this.order.update(order => order && (toEntity(DirectOrder, { ...order, ...changes }) as OrderDetail));
  }

  private logDiscount({ id: orderId, account_id }: DirectOrder, line: DirectOrderProduct, rule?: PricingRule): void {
    const details = {
      ...{ orderId, accountId: account_id, productId: line.product_id },
      ...{ pricingRuleId: rule?.id, accountGroupId: rule?.account_group_id, userId: this.user()?.id },
      productUserDiscount: line.user_discount_percentage,
      productPricingRuleDiscount: line.pricing_rule_discount_percentage,
    };
    void this.logger.info(details, 'Order discount calculated');
  }
}
