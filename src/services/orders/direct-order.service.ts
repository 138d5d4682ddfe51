/*
 * Keeps the orders of the device and carries them through their life: creation, pricing, approval,
 * cancellation and hand-over to order handling. General storage and synchronisation come from the
 * base class, and the overrides here make an order's lines follow it. Requests to the server write
 * their outcome back to the local row, so that a settled request is not asked again. Orders for
 * order handling wait in a separate list; `sendOrdersToHandlingP` sends those whose data has been
 * uploaded and removes an order once it is taken or finally refused.
 */
import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { addressBelow } from '../../core/address';
import { utcNow } from '../../core/dates';
import { isMissing, isRefusal, isUnprocessable } from '../../core/failure';
import { Feedback } from '../../core/feedback';
import { serializeError } from '../../core/serialize-error';
import { streamOf } from '../../core/streams';
import { Translator } from '../../core/translator';
import type { Account } from '../../data/entities/accounts';
import { DirectOrder, DirectOrderProduct, DirectOrderStatus } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { asList, type OneOrMany, type Writable } from '../../data/local-model.service';
import type { RemoteFindParams } from '../../data/remote-params';
import { writeColumns } from '../../data/record-writer';
import { DUE, syncedStamp } from '../../data/row-stamps';
import { allOf, is, live, where } from '../../data/sql/rules';
import type { HttpHeaders } from '../../platform/http-client';
import { findGone } from '../../sync/deletion-check';
import { sendWholeAgain } from '../../sync/merge-edits';
import { RemoteModelService, type SingleSyncOptions } from '../../sync/remote-model.service';
import { reasonOf } from '../../sync/refusal';
import type { Row } from '../../sync/remote-resource';
import { AccountAccountGroupService } from '../accounts/account-account-group.service';
import { OwnerDelegationService } from '../accounts/owner-delegation.service';
import { PricelistService } from '../products/pricelist.service';
import { PricingRuleCalculationService } from '../products/pricing-rule-calculation.service';
import { productPrice } from '../products/product-price';
import { findDependants, removeRows } from '../common/cascade';
import { included } from '../common/included';
import { requestAction } from '../common/server-action';
import { DirectOrderHandlingList } from './direct-order-handling-list';
import { isSameOrder } from './order-comparison';
import { changesOf } from './order-downloads';

/**
 * One row of the join in `calculateTotalOrder`: the quantity and the user's discount come from the
 * line, the rest from the product.
 */
interface PricedLine {
  quantity: number;
  user_discount_percentage: number | null;
  /**
   * The product's id, not the line's; the pricing rules are looked up by it.
   */
  id: number;
  listprice: number;
  product_group_id: number;
}

@Injectable({ providedIn: 'root' })
export class DirectOrderService extends RemoteModelService<DirectOrder> {
  readonly modelType = DirectOrder;
  readonly tableAlias = 'direct_order';
  readonly modelApiPath = 'direct-orders';
  override readonly modelStorageKey = 'direct-orders';
  /**
   * The reason for a refused approval is written by `settleRefusedRequest` for the user of this
   * device.
   */
  override readonly neverUploaded = ['approval_refusal'];
  /**
   * These columns hold a wish to the server. A settled wish has to go back to 0, as `cancelOrder`
   * and `settleRefusedRequest` do for theirs.
   */
  override readonly requestFlags = ['request_approval', 'recall_approval', 'request_cancellation'];
  /**
   * Serves both as the message of the error that `createOrder` throws and as the default key under
   * which `handleErrorPricelist` reports it.
   */
  readonly pricelistErrorMessageKey = 'directOrders.messages.pricelistErrorMessage';

  private readonly feedback = inject(Feedback);
  private readonly translator = inject(Translator);
  private readonly ownerDelegationService = inject(OwnerDelegationService);
  private readonly pricelistService = inject(PricelistService);
  private readonly pricingRules = inject(PricingRuleCalculationService);
  private readonly accountGroupLinks = inject(AccountAccountGroupService);
  private readonly handlingList = inject(DirectOrderHandlingList);

  override async getRemoteParams(since: string): Promise<RemoteFindParams[]> {
    const changes = await changesOf(this.databaseService, 'accounts', 'account_id', since);
    return changes.map(params => ({ ...params, appends: ['value'] }));
  }

  override async synchroniseP(): Promise<void> {
    // Comes before the base class, so that the lines are already marked for sending when the
    // actual synchronisation starts.
    await this.keepLinesOfEdited();
    await super.synchroniseP();
  }

  override async synchroniseOneWayP(): Promise<void> {
    await this.keepLinesOfEdited();
    await super.synchroniseOneWayP();
  }

  /** A draft that was deleted elsewhere comes back by what the user has changed in it: so do all of its lines. */
  private async keepLinesOfEdited(): Promise<void> {
    // An order without an id has not been on the server and so cannot have been deleted there.
    const drafts = allOf(live(), is('approval_status_id', ApprovalStatus.OPEN), where('id', '!=', null));
    // Drafts without changes are left out: nothing in them would bring them back.
    const edited = (await this.findLocalWhereP(drafts)).filter(order => order.needsSync());
    const gone = (await findGone(this, edited)).map(({ uuid }) => uuid);
    if (!gone.length) return;
    // Only live lines are marked. Passing the uuids as one JSON text keeps the statement the same
    // for any number of orders.
    const lines: { uuid: string }[] = await this.connection.query(
      `SELECT uuid FROM direct_order_products
       WHERE deleted_at IS NULL AND direct_order_uuid IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(gone)],
    );
    await this.connection.transaction(manager => sendWholeAgain(manager, 'direct_order_products', lines));
  }

  /**
   * The account must have an id. Without a valid price list this throws before anything is stored,
   * so no half-made order stays behind.
   */
  async createOrder({ account }: { account: Pick<Account, 'id'> }): Promise<DirectOrder> {
    const user = await this.getAuthenticatedUserP();
    const delegatedBy = await this.ownerDelegationService.checkIfAccountIsDelegated(account.id!);
    const pricelist = await this.pricelistService.findSalesForcePricelist();
    if (!pricelist) throw new Error(this.pricelistErrorMessageKey);
    // When the account is delegated, the order belongs to the user found for it, while
    // `created_by_id` still names the one who is logged in.
    return this.upsertLocalP({
      pricelist_id: pricelist.id!,
      account_id: account.id!,
      status_id: DirectOrderStatus.OPEN,
      campaign_id: 0,
      owner_id: delegatedBy || user!.id,
      created_by_id: user!.id,
      order_date: utcNow(),
    });
  }

  /** What the order costs by today's list prices and rules, whatever its lines were stored with. */
  async calculateTotalOrder(uuid: string, accountId: number): Promise<number> {
    // The inner join drops lines whose product is not on the device, so they add nothing to the
    // total.
    const lines: PricedLine[] = await this.connection.query(
      `SELECT line.quantity, line.user_discount_percentage, product.id, product.listprice, product.product_group_id
       FROM direct_order_products line INNER JOIN products product ON product.id = line.product_id
       WHERE line.direct_order_uuid = ? AND line.deleted_at IS NULL`,
      [uuid],
    );
    // Saves the look-up of the group and the rules when there is nothing to price.
    if (!lines.length) return 0;
    const accountGroupId = await this.accountGroupLinks.findGroupIdByAccount(accountId);
    // One call fetches the rules for all lines. The rows can stand for products here because they
    // carry the product's id and group.
    const rules = await this.pricingRules.getPricingRules(lines, { accountId, accountGroupId });
    // What remains after taking out quantity and discount is the product itself. Two pieces at 100
    // with a user discount of 5 give 190, and with a 10% rule as well 170.
    const priceOf = ({ quantity, user_discount_percentage, ...product }: PricedLine) =>
      productPrice({
        product,
        quantity,
        userDiscountPercentage: user_discount_percentage ?? 0,
        pricingRule: rules.get(product.id),
      });
    return lines.reduce((total, line) => total + priceOf(line), 0);
  }

  /** The newest order of the account that was submitted and not cancelled, in a list. */
  getAccountLastOrder({ id }: Pick<Account, 'id'>): Promise<DirectOrder[]> {
    return this.findLocalWhereP({
      ...allOf(live(), is('sent_cancellation_at', null), where('submitted_at', '!=', null), is('account_id', id)),
      orderBy: { sort: 'submitted_at', order: 'DESC' },
      limit: 1,
    });
  }

  /** When each account last submitted an order that was not cancelled. */
  async findLastSubmissions(accountIds: (number | null)[]): Promise<Map<number, string>> {
    // Accounts without such an order are absent from the map, and a null among the ids matches no
    // row. `MAX` on text finds the latest date because the stamps run from year down to second.
    const rows: { account_id: number; submitted_at: string }[] = await this.connection.query(
      `SELECT account_id, MAX(submitted_at) AS submitted_at FROM direct_orders
       WHERE account_id IN (SELECT value FROM json_each(?)) AND deleted_at IS NULL AND sent_cancellation_at IS NULL
         AND submitted_at IS NOT NULL
       GROUP BY account_id`,
      [JSON.stringify(accountIds)],
    );
    return new Map(rows.map(({ account_id, submitted_at }) => [account_id, submitted_at]));
  }

  /**
   * Asks the server to cancel and stores its answer. An order that is not approved or has no
   * server id is logged and skipped without an error, so a normal return does not prove that a
   * request was made. Failures always reach the caller; a refusal also withdraws the request from
   * the row first.
   */
  async cancelOrder(order: DirectOrder): Promise<void> {
    const { id, uuid, approval_status_id, cancellation_reason } = order;
    if (approval_status_id !== ApprovalStatus.APPROVED || !id) {
      const details = { uuid, id, order: JSON.stringify(order) };
      this.slog('debug', details, "Order is not approved yet or doesn't exist remote.", 'cancel-order');
      return;
    }
    const request = { uuid, action: 'request-cancellation', body: { cancellation_reason } };
    try {
      const answer = await requestAction(this.httpNative, this, request);
      // The flag is set to 0 over the server's answer, as the request is settled now. The reason
      // is not overridden.
      await answer?.store({ request_cancellation: 0 });
    } catch (error) {
      if (isRefusal(error)) await this.withdrawCancellation(order);
      throw error;
    }
  }

  /** Else the order would differ from the server's for ever: nothing else of it can be changed by then. */
  private async withdrawCancellation({ uuid, updated_at }: DirectOrder): Promise<void> {
    // The stamp is worked out from `updated_at` too, so that the row counts as synced after this
    // change and is not uploaded again.
    const values = { request_cancellation: 0, cancellation_reason: null, synced_at: syncedStamp(utcNow(), updated_at) };
    await writeColumns(this.connection, DirectOrder, [{ uuid, ...values }]);
  }

  /**
   * The order is a draft again, with the reason beside it. The server also refuses a second request, when only its answer
   * to the first was lost: then the order takes its way.
   */
  async settleRefusedRequest({ uuid }: Pick<DirectOrder, 'uuid'>, error: unknown): Promise<void> {
    const server = await this.findOneRemoteP({ uuid, params: { include: ['account'] } });
    // Open or rejected means that the server really turned the request down. With another status,
    // such as in approval, the first request did arrive, and the server's row is taken over.
    if (![ApprovalStatus.OPEN, ApprovalStatus.REJECTED].includes(server['approval_status_id'] as number)) {
      // The local row still carries its unsent request. A guarded store would leave such an order
      // alone, so the guard is switched off here.
      await this.storeFromServer([{ ...server, request_approval: 0 }], { guarded: false });
      return;
    }
    // An empty reason falls back to the translated text as well, so the user is shown something in
    // either case.
    const reason = reasonOf(error) || (await this.translator.translate('orderDetail.message.warning.noReason'));
    await writeColumns(this.connection, DirectOrder, [{ uuid, request_approval: 0, approval_refusal: reason }]);
    const [account] = included<{ name?: string }>(server, 'account');
    const params = { id: server['id'], accountName: account?.name, reason };
    this.feedback.presentI18nToast('directOrders.messages.orderNotAccepted', 'warning', true, 'OK', params);
  }

  /** Stores and answers the order once its approval is decided; until then null. */
  async checkForOrderApprovalStatusRemotely(uuid: string, headers: HttpHeaders): Promise<{ data: Row } | null> {
    const url = addressBelow(this.getEndpointUrl(), uuid);
    const { data } = await this.httpNative.get(url, { include: 'account' }, headers);
    // An empty body gives null, which has no status and so ends in the null answer below.
    const answer: { data: Row } | null = data ? JSON.parse(data) : null;
    const status = answer?.data['approval_status_id'] as number;
    // While the order is in approval, nothing is stored.
    if (![ApprovalStatus.APPROVED, ApprovalStatus.REJECTED].includes(status)) return null;
    // An order with unsent changes is left for the next time: it would be announced again and again.
    const stored = await this.storeFromServer([answer!.data]);
    return stored.length ? answer : null;
  }

  /** Sends what was edited since the order's own upload, so that the approval is asked for what the user sees. */
  async syncLocalAndRemote({ uuid }: Pick<DirectOrder, 'uuid'>, options: SingleSyncOptions = {}): Promise<void> {
    const log = (details: object, message: string) => this.slog('info', details, message, 'single-sync');
    const local = await this.findOneLocalP({ uuid });
    if (!local) return;
    log({ uuid }, 'Comparing the order with the remote data.');
    const server = await this.findOneRemoteP({ uuid });
    log({ order: JSON.stringify(server) }, 'Remote order to compare');
    log({ order: JSON.stringify(local) }, 'Local order to compare');
    // The comparison of values decides, not the sync stamps. A price of 12.5 equals the server's
    // "12.500" and causes no upload.
    if (isSameOrder(local, server)) return;
    log({ uuid }, "Local and remote aren't equals. Synchronising them.");
    await this.singleEntitySync(local, options);
  }

  /** The lines of an order that is gone mean nothing. */
  override async deleteLocalP(data: OneOrMany<Writable<DirectOrder>>): Promise<OneOrMany<DirectOrder> | undefined> {
    const values = asList<Writable<DirectOrder>>(data).map(({ uuid }) => uuid);
    const lines = { type: DirectOrderProduct, column: 'direct_order_uuid', values };
    // The lines go before the order. If their removal fails, the order is still there and the
    // deletion can be repeated.
    await removeRows(this.databaseService, DirectOrderProduct, await findDependants(this.databaseService, lines));
    return super.deleteLocalP(data);
  }

  /**
   * The work starts with the call itself and not with a subscription, because the promise is made
   * before it is wrapped. The same holds for the other methods here that return a stream.
   */
  addDirectOrderToHandling({ uuid }: Pick<DirectOrder, 'uuid'>): Observable<void> {
    return streamOf(this.handlingList.add(uuid));
  }

  getDirectOrderHandlingList(): Observable<string[]> {
    return streamOf(this.handlingList.read());
  }

  /**
   * Replaces the whole list. The text is a JSON array of uuids, such as `["a","b"]`.
   */
  setDirectOrderHandlingList(text: string): Observable<void> {
    return streamOf(this.handlingList.write(text));
  }

  clearDirectOrderHandlingList(): Observable<void> {
    return this.setDirectOrderHandlingList('[]');
  }

  /**
   * Sends at once, without checking that the order's data is uploaded, and leaves the list as it
   * is.
   */
  sendDirectOrderToHandling(uuid: string): Observable<unknown> {
    return streamOf(this.sendToHandling(uuid));
  }

  /** An order leaves the list once the server has taken or refused it; the others are sent again by the next sync. */
  async sendOrdersToHandlingP(): Promise<void> {
    // Works on the list as it is now; orders added during the sending wait for the next round.
    const uuids = await this.handlingList.read();
    const complete = await this.findComplete(uuids);
    // The requests run side by side, and one failure does not keep the other orders from being
    // sent and removed.
    const results = await Promise.allSettled(complete.map(uuid => this.handOver(uuid)));
    const failed = results.find(({ status }) => status === 'rejected') as PromiseRejectedResult | undefined;
    // Has to come before the throw, or a passing failure of one order would put off the clean-up
    // of the others. If several failed, the caller gets the first in list order.
    await this.dropRefused(uuids);
    if (failed) throw failed.reason;
  }

  /**
   * The prefix is compared with local time: "2024-03-01" finds an order submitted at 2024-02-29
   * 23:30 UTC on a device one hour ahead. Orders not yet submitted have no date and do not match.
   */
  getOrderListBySubmittedDate(prefix: string): Promise<{ id: number; local_submitted_at: string }[]> {
    return this.connection.query(
      `SELECT id, datetime(submitted_at, 'localtime') AS local_submitted_at FROM direct_orders
       WHERE datetime(submitted_at, 'localtime') LIKE ?`,
      [`${prefix}%`],
    );
  }

  handleErrorPricelist<E>(error: E, section = 'app-error', key = this.pricelistErrorMessageKey): Promise<E> {
    return this.feedback.handleError(error, section, key);
  }

  /** Without those of which the server still lacks something: that would be missing from the delivery. */
  private async findComplete(uuids: string[]): Promise<string[]> {
    // An order is held back when it is due for upload itself or when one of its lines is.
    const rows: { uuid: string }[] = await this.connection.query(
      `SELECT uuid FROM direct_orders WHERE ${DUE}
       UNION SELECT direct_order_uuid FROM direct_order_products WHERE ${DUE}`,
    );
    const incomplete = new Set(rows.map(({ uuid }) => uuid));
    return uuids.filter(uuid => !incomplete.has(uuid));
  }

  /** The server does not take one of their lines: they would wait for ever, unless the user changes and saves them again. */
  private async dropRefused(uuids: string[]): Promise<void> {
    if (!uuids.length) return;
    // Looks for refused records among the lines of the listed orders. An order without a server id
    // is passed over and stays on the list.
    const refused: { uuid: string; id: number }[] = await this.connection.query(
      `SELECT uuid, id FROM direct_orders
       WHERE id IS NOT NULL AND uuid IN (SELECT value FROM json_each(?)) AND uuid IN
         (SELECT direct_order_uuid FROM direct_order_products WHERE uuid IN (SELECT value FROM json_each(?)))`,
      [JSON.stringify(uuids), JSON.stringify(await this.refusedRecords.findRecords())],
    );
    for (const { uuid, id } of refused) {
      await this.handlingList.remove(uuid);
      this.tellNotHandled(id);
    }
  }

  /**
   * Returns normally when the server took the order or finally refused it, and in both cases goes
   * on to the removal. Any other error leaves through `tellRefusal`, so the order stays on the
   * list for a later round.
   */
  private async handOver(uuid: string): Promise<void> {
    try {
      await this.sendToHandling(uuid);
      this.slog('info', { uuid }, 'Order sent to order handling');
    } catch (error) {
      await this.tellRefusal(uuid, error);
    }
    // Saved again since its upload, it is to be handled once more, as the next sync sends it.
    const isCurrent = (await this.findComplete([uuid])).length > 0;
    // If a line was edited while the request was under way, the order is no longer complete and
    // keeps its place.
    if (isCurrent) await this.handlingList.remove(uuid);
  }

  /** Throws what a later try may mend. */
  private async tellRefusal(uuid: string, error: unknown): Promise<void> {
    const order = await this.findOneLocalP({ uuid });
    // An order that is no longer on the device counts as known. One without an id has not been
    // uploaded yet, so a 404 for it may pass and is thrown.
    const isKnown = !order || !!order.id;
    if (!isKnown || !(isMissing(error) || isUnprocessable(error))) throw error;
    this.slog('warn', { uuid, error: serializeError(error) }, 'Order refused by order handling');
    // The message names the server's id, or the uuid when the order is not on the device.
    this.tellNotHandled(order?.id ?? uuid);
  }

  private tellNotHandled(id: number | string): void {
    this.feedback.presentI18nToast('directOrders.messages.orderNotHandled', 'warning', true, 'OK', { id });
  }

  private sendToHandling(uuid: string): Promise<unknown> {
    this.slog('info', { uuid }, 'Sending order to order handling');
    const url = `${this.getEndpointUrl()}/send-to-order-handling`;
    return this.read(headers => this.httpNative.post(url, { uuid }, headers));
  }
}
