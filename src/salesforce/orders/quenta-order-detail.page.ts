/*
 * Shows the direct order whose uuid stands in the route and carries out what the user does to it.
 * The page's own OrderEditor holds the order; computed signals derive the title, status and
 * notices from it, and actions write back through the editor, often after a dialog has supplied
 * the values. Entering the page subscribes to sync events before the order is loaded, and those
 * events then judge editability again or reload the order. A sync may begin while a dialog stands
 * open, so several actions ask the editor once more before they write.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton, IonButtons, IonContent, IonFooter, IonIcon, NavController } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import {
  addCircleOutline,
  caretDown,
  caretUp,
  chatboxEllipsesOutline,
  closeCircleOutline,
  cubeOutline,
  documentOutline,
  paperPlaneOutline,
  returnUpBack,
  trashOutline,
} from 'ionicons/icons';
import { SyncType } from '../../background/sync-info';
import { localToday } from '../../core/dates';
import { DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { changedByUser } from '../../data/local-edits';
import { BasePage } from '../../ui/base/base-page';
import { CardComponent } from '../../ui/card/card.component';
import { FieldCardComponent } from '../../ui/card/field-card.component';
import { PageColumnComponent } from '../../ui/card/page-column.component';
import { FormModeDirective } from '../../ui/form/form-mode.directive';
import { PickFieldComponent } from '../../ui/form/pick-field.component';
import { WheelFieldComponent } from '../../ui/form/wheel-field.component';
import { FooterActionComponent } from '../../ui/header/footer-action.component';
import { SalesHeaderComponent } from '../../ui/header/sales-header.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { permissions } from '../../ui/permissions/permissions';
import { AmountPipe } from '../../ui/pipes/amount.pipe';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import { AddProductsModal } from './add-products/add-products.modal';
import { AddRemarksModal } from './dialogs/add-remarks.modal';
import { ApprovalStatusModal } from './dialogs/approval-status.modal';
import { CancelOrderModal } from './dialogs/cancel-order.modal';
import { SubmitOrderPopover } from './dialogs/submit-order.popover';
import { OrderEditor } from './order-editor';
import { OrderLineComponent } from './order-line.component';
import { accountFields, sapFields } from './order-fields';
import { canCancelOrder, isNotAccepted, orderState } from './order-status';
import { SelectShipToPopup } from './select-ship-to.popup';

/**
 * Submitting, cancelling and deleting can all end here, and the template reads the same path
 * through `orderList`.
 */
const ORDER_LIST = '/sfa-quenta/order-list';
/**
 * Serves both as the requested permission and as the key that `initialise` looks up in `may()`, so
 * the two must stay one string.
 */
const SENDS_EMAIL = 'order_integration_email_direct_orders';

/** One order: its account and terms, its products, and its way from draft to approval or cancellation. */
@Component({
  selector: 'page-order-detail',
  imports: [
    AmountPipe,
    CardComponent,
    DateFormatPipe,
    FieldCardComponent,
    FooterActionComponent,
    FormModeDirective,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonIcon,
    NgTemplateOutlet,
    NoticeComponent,
    OrderLineComponent,
    PageColumnComponent,
    PickFieldComponent,
    SalesHeaderComponent,
    TranslatePipe,
    WheelFieldComponent,
  ],
  providers: [OrderEditor],
  templateUrl: './quenta-order-detail.page.html',
  styleUrl: './quenta-order-detail.page.css',
})
export class QuentaOrderDetailPage extends BasePage {
  /**
   * Comes from the component's own `providers`, so its state belongs to this page instance and is
   * not shared with another order page.
   */
  readonly editor = inject(OrderEditor);
  /**
   * A permission has to be named here before `may()` can be asked for it.
   */
  readonly may = permissions(
    'order_detail_header_ship_to_tarvik_sfa_app',
    'order_detail_header_requested_delivery_date_tarvik_sfa_app',
    'order_integration_sap',
    SENDS_EMAIL,
  );
  readonly icons = {
    ...{ addCircleOutline, caretDown, caretUp, chatboxEllipsesOutline, closeCircleOutline, cubeOutline },
    ...{ documentOutline, paperPlaneOutline, returnUpBack, trashOutline },
  };
  readonly orderList = ORDER_LIST;
  /**
   * Worked out once when the page is built; entering the page again does not renew it.
   */
  readonly currentDate = localToday();
  readonly hideInfoBars = signal(false);
  /**
   * Written at the end of `initialise` only, so a reload caused by an event leaves it as it was.
   */
  readonly showCancelOrderButton = signal(false);

  /**
   * An order with id 12 and external id A7 reads "12 (A7)", one without an external id "12". Until
   * an order is loaded the title is empty.
   */
  readonly title = computed(() => {
    const order = this.editor.order();
    return `${order?.id ?? ''}${order?.external_id ? ` (${order.external_id})` : ''}`;
  });
  readonly statusKey = computed(() => {
    const order = this.editor.order();
    return order ? orderState(order).text : '';
  });
  /**
   * The stored reason is given out only while `isNotAccepted` holds for the order, so a reason on
   * an order in another state stays hidden.
   */
  readonly refusal = computed(() => {
    const order = this.editor.order();
    return order && isNotAccepted(order) ? order.approval_refusal : null;
  });
  readonly isInApproval = computed(() => this.editor.order()?.approval_status_id === ApprovalStatus.IN_APPROVAL);
  /**
   * Null unless the order is cancelled. An order that is cancelled but whose approval was rejected
   * has no date here either.
   */
  readonly cancelledAt = computed(() => {
    const order = this.editor.order();
    const isCancelled = order?.status_id === DirectOrderStatus.CANCELLED;
    return isCancelled && order.approval_status_id !== ApprovalStatus.REJECTED ? order.sent_cancellation_at : null;
  });
  readonly sapFields = sapFields;
  /**
   * While no order is loaded the status is undefined and so differs from COMPLETED; the permission
   * alone decides then.
   */
  readonly showsSap = computed(() => {
    const order = this.editor.order();
    return this.may().order_integration_sap && order?.status_id !== DirectOrderStatus.COMPLETED;
  });
  readonly accountFields = accountFields;

  /**
   * Both routes that lead to this page call the parameter `uuid`. It is read once, from the
   * snapshot, and every load and event check of this page compares against that value.
   */
  private readonly uuid = inject(ActivatedRoute).snapshot.paramMap.get('uuid') ?? '';
  private readonly navigation = inject(NavController);

  /**
   * Ionic calls this on each entry, also on the way back to a page kept in the stack, so the order
   * is loaded anew each time. The hook does not wait for the promise.
   */
  override ionViewWillEnter(): void {
    void this.attempt(() => this.initialise());
  }

  ionViewDidLeave(): void {
    void this.attempt(() => this.editor.leave());
  }

  async initialise(): Promise<void> {
    // Comes before the load, so that an event arriving while the order is being read is not
    // missed.
    this.followSyncs();
    // The first judgement on a fresh page has only the uuid to go by. It is repeated after the
    // load, when the order's own request flags are known.
    this.judgeEditability();
    await this.editor.load(this.uuid);
    this.judgeEditability();
    const order = this.editor.order();
    // Needs three things together: a loaded order, the permission, and a state that
    // `canCancelOrder` accepts.
    this.showCancelOrderButton.set(!!order && this.may()[SENDS_EMAIL] && canCancelOrder(order));
  }

  toggleInfo(): void {
    this.hideInfoBars.update(isHidden => !isHidden);
  }

  async openAddProducts(): Promise<void> {
    // The `!` relies on the order being loaded by the time the user can tap; the other dialog
    // methods that read the order do the same.
    const { account_id, pricelist_id } = this.editor.order()!;
    const inputs = {
      accountId: account_id,
      pricelistId: pricelist_id,
      selectedProducts: this.editor.completeProducts(),
    };
    const chosen = (await this.overlays.open(AddProductsModal, inputs, 'bigger-modal'))?.products;
    // A closed dialog gives undefined and an empty choice has length 0; both leave the order
    // alone. The editor is asked only now because the order may have been closed to changes while
    // the dialog stood open.
    if (chosen?.length && this.editor.isStillOpen()) await this.perform(() => this.editor.addProducts(chosen));
  }

  async selectShipTo(): Promise<void> {
    const { account_id, account_sap_id, delivery_address_id } = this.editor.order()!;
    const inputs = { accountId: account_id, sapId: account_sap_id, addressId: delivery_address_id };
    const address = (await this.overlays.open(SelectShipToPopup, inputs))?.address;
    // The popup can answer without an address, when Select is pressed before another one is
    // ticked. The order then keeps the address it has.
    if (!address || !this.editor.isStillOpen()) return;
    // The id and the address text are handed over as separate objects, so that the page can show
    // the new text together with the new id.
    await this.perform(() =>
      this.editor.update({ delivery_address_id: address.id }, { ship_to_address: address.address }),
    );
  }

  selectDeliveryDate(date: string | null): Promise<void> {
    // Keeps the first ten characters, which in an ISO date-time are the day without the time. A
    // cleared field arrives as null and is stored as null.
    return this.perform(() => this.editor.update({ requested_delivery_date: date?.slice(0, 10) ?? null }));
  }

  async addRemarks(): Promise<void> {
    const { logistics_notes, customer_support_notes } = this.editor.order()!;
    // These values are both what the dialog shows and what its answer is compared with, so they
    // have to be taken before it opens.
    const shown = { logistics_notes, customer_support_notes };
    // The dialog also opens for an order that can no longer be changed; `editableFields` tells it
    // so.
    const remarks = await this.overlays.open(AddRemarksModal, { ...shown, editableFields: this.editor.canChange() });
    // A dialog closed without an answer counts as an empty object. Only the notes that differ from
    // what was shown go into the update, so an untouched note is not written again.
    const changes = changedByUser(remarks ?? {}, shown);
    if (!Object.keys(changes).length || !this.editor.isStillOpen()) return;
    await this.perform(() => this.editor.update(changes));
  }

  async submitOrder(): Promise<void> {
    const { id, logistics_notes, customer_support_notes } = this.editor.order()!;
    const answer = await this.overlays.openPopover(SubmitOrderPopover, {
      orderNumber: id,
      orderLogisticsNotes: logistics_notes,
      orderCustomerSupNotes: customer_support_notes,
    });
    if (!answer?.submit || !this.editor.isStillOpen()) return;
    await this.perform(async () => {
      // The request and the removal of an earlier refusal go in one update, so the order is not
      // stored as requested with the old refusal still on it.
      await this.editor.update({ request_approval: 1, approval_refusal: null });
      // Follows the awaited update, so if that throws, the user stays on the order.
      await this.navigation.navigateBack(ORDER_LIST);
    });
  }

  async showApprovalStatus(): Promise<void> {
    await this.overlays.open(ApprovalStatusModal, { directOrderId: this.editor.order()!.id });
  }

  async cancelOrder(): Promise<void> {
    const answer = await this.overlays.open(CancelOrderModal);
    // Without an answer nothing has been written yet, so closing the dialog leaves the order as it
    // is.
    if (!answer) return;
    await this.perform(async () => {
      // Cancelling is only a request at this point: the reason and the flag are stored, while
      // `status_id` is not touched here. The flag also counts in `judgeEditability`.
      await this.editor.update({ cancellation_reason: answer.comment, request_cancellation: 1 });
      const params = { orderNumber: this.editor.order()!.id };
      this.utility.presentI18nToast('orderDetail.message.info.orderCancelRequested', 'success', true, 'OK', params);
      await this.navigation.navigateBack(ORDER_LIST);
    });
  }

  async deleteOrder(): Promise<void> {
    // Checked before the question, so that no one is asked about an order that cannot be changed,
    // and again after it, because the answer may take a while.
    if (!this.editor.canChange()) return;
    if (!(await this.utility.confirmRemoval('orderDetail.message.dialog.deleteOrder', 'buttons.delete'))) return;
    if (!this.editor.isStillOpen()) return;
    await this.perform(async () => {
      await this.editor.deleteOrder();
      // `pop` gives false when there is no earlier page in the stack, for instance after opening
      // the order directly. The list is then the way out.
      if (!(await this.navigation.pop())) await this.navigation.navigateBack(ORDER_LIST);
    });
  }

  private followSyncs(): void {
    // The page can be entered repeatedly. Without dropping the earlier subscriptions, each event
    // would be handled once for every entry.
    this.cleanSubscribers();
    const judge = () => this.judgeEditability();
    const reload = () => void this.attempt(() => this.editor.load(this.uuid));
    this.subscribers = [
      this.events.subscribe('sync:started', judge),
      this.events.subscribe('sync:finished', judge),
      this.events.subscribe('view:update', finished => {
        // Runs for every update, also for one that concerns another record, since any finished
        // sync may change whether the order can be edited.
        judge();
        // The event may come without a payload, hence the optional access; it then counts as
        // neither this order nor a full sync.
        const isOfOrder = finished?.model_table === 'direct_orders' && finished.model_uuid === this.uuid;
        // A colleague may have changed it: totals are counted on from what is shown.
        const isFull = finished?.sync_type === SyncType.FULL;
        // Reloads for this order, after a full sync, or while the order shown has no id. With id
        // 12 loaded, the single upload of another record reloads nothing.
        if (isOfOrder || isFull || !this.editor.order()?.id) reload();
      }),
      this.events.subscribe('database:opened', reload),
      this.events.subscribe('order:approval-status-updated', ({ order_uuid }) => {
        if (order_uuid === this.uuid) reload();
      }),
    ];
  }

  private judgeEditability(): void {
    const model = { uuid: this.uuid, table: 'direct_orders' };
    // The fallback object lets this run before an order is loaded; both flags are undefined then
    // and block nothing.
    const { request_approval, request_cancellation } = this.editor.order() ?? {};
    // What is changed during its mere upload goes up with the next one.
    const isUploaded = this.synchronisationService.getSyncInfo().type === SyncType.SINGLE_ENTITY;
    // A requested approval or cancellation ends this exception. With `request_approval` 1 during a
    // single upload, `isOpen` is false and `isEditable` alone decides.
    const isOpen = isUploaded && !request_approval && !request_cancellation;
    // `isEditable`, and the logging asked of it, is skipped when `isOpen` already holds.
    this.editor.isModelEditable.set(isOpen || this.isEditable({ model, log: true }));
  }
}
