import { Injectable, inject } from '@angular/core';
import { parseUtc } from '../../core/dates';
import type { User } from '../../data/entities/accounts';
import type { DirectOrder } from '../../data/entities/orders';
import { ApprovalStatus } from '../../data/entities/visits';
import { allOf, among, is, live } from '../../data/sql/rules';
import { AssortmentPlanService } from '../accounts/assortment-plan.service';
import { related } from '../common/joins';
import { StdListService } from '../standard-lists/std-list.service';
import { AuthService } from '../users/auth.service';
import { DirectOrderProductService } from './direct-order-product.service';
import { DirectOrderService } from './direct-order.service';
import {
  productSegments,
  type ProductSegment,
  type SegmentNode,
  segmentNodes,
  type SoldSegment,
  sumPrices,
} from './product-segments';

/** The times are texts as the orders store them, both included. */
interface Period {
  startDate: string;
  endDate: string;
}

interface OrderSelection extends Period {
  userIds: number[];
  currencyId: number | null;
}

export interface OrderKPIRequest extends Period {
  /** Owners of the orders; none: the signed-in user. */
  userIds?: number[];
  loadSegmentMap?: boolean;
}

export interface OrderKPIData {
  /** Key of the currency's text. */
  currencyTransKey: string;
  ordersSubmitted: number;
  avgOrderValue: number;
  ordersCancelled: number;
  valueOfCancelledOrders: number;
  totalOrderValue: number;
  targetAssortmentPlan: number;
  totalValuePercentage: number;
  infoBySegmentMap: SegmentNode[];
}

type SoldOrder = Pick<DirectOrder, 'id' | 'price'>;

const account = { ...related('accounts', 'account', 'account_id'), columns: ['owner_id', 'currency_id'] };

/** What was sold in a period, beside what the assortment plans of its month expect. */
@Injectable({ providedIn: 'root' })
export class OrderKPIDashboardService {
  private readonly directOrderService = inject(DirectOrderService);
  private readonly directOrderProductService = inject(DirectOrderProductService);
  private readonly assortmentPlanService = inject(AssortmentPlanService);
  private readonly stdListService = inject(StdListService);
  private readonly authService = inject(AuthService);

  async getKPIData({
    userIds = [],
    startDate,
    endDate,
    loadSegmentMap = false,
  }: OrderKPIRequest): Promise<OrderKPIData> {
    const user = await this.authService.getAuthenticatedUserP();
    const selection: OrderSelection = {
      userIds: userIds.length ? userIds : [user!.id!],
      startDate,
      endDate,
      currencyId: user?.currency_id ?? null,
    };
    const [submitted, cancelled, targetAssortmentPlan, currencyTransKey] = await Promise.all([
      this.getOrdersSubmitted(selection),
      this.getOrdersCancelled(selection),
      this.findTarget(selection),
      this.getCurrencyKey({ user }),
    ]);
    const totalOrderValue = sumPrices(submitted);
    return {
      currencyTransKey,
      ordersSubmitted: submitted.length,
      avgOrderValue: submitted.length ? totalOrderValue / submitted.length : 0,
      ordersCancelled: cancelled.length,
      valueOfCancelledOrders: sumPrices(cancelled),
      totalOrderValue,
      targetAssortmentPlan,
      totalValuePercentage: targetAssortmentPlan ? Math.round((totalOrderValue / targetAssortmentPlan) * 100) : 0,
      infoBySegmentMap: loadSegmentMap ? await this.getInfoBySegmentMap(submitted) : [],
    };
  }

  getOrdersSubmitted(selection: OrderSelection): Promise<SoldOrder[]> {
    const approved = `sold.approval_status_id = ${ApprovalStatus.APPROVED} AND sold.sent_cancellation_at IS NULL`;
    return this.findOrders(selection, `${approved} AND sold.submitted_at`);
  }

  /** Cancelled orders count for the time at which they were made. */
  getOrdersCancelled(selection: OrderSelection): Promise<SoldOrder[]> {
    return this.findOrders(selection, 'sold.sent_cancellation_at IS NOT NULL AND sold.created_at');
  }

  async getCurrencyKey({ user }: { user?: Pick<User, 'currency_id'> | null } = {}): Promise<string> {
    const { currency_id } = user ?? (await this.authService.getAuthenticatedUserP()) ?? {};
    return (await this.stdListService.findStdListByIdP(currency_id))?.i18n_key || '';
  }

  async getInfoBySegmentMap(orders: SoldOrder[]): Promise<SegmentNode[]> {
    const sold: SoldSegment[] = await this.directOrderProductService.getEntityManager().query(
      `SELECT product.segment_id AS id,
         SUM(line.quantity * COALESCE(line.price, 0) * (100 - COALESCE(line.total_discount_percentage, 0)) / 100.0) AS total
       FROM direct_order_products line INNER JOIN products product ON product.id = line.product_id
       WHERE line.deleted_at IS NULL AND line.direct_order_id IN (SELECT value FROM json_each(?))
       GROUP BY product.segment_id`,
      [JSON.stringify(orders.map(({ id }) => id))],
    );
    return segmentNodes(sold, sumPrices(orders));
  }

  getSegmentMap(): ReadonlyMap<number, ProductSegment> {
    return productSegments;
  }

  /** A month of a large team has many orders: only what the figures need is read. `time` ends with the column. */
  private findOrders({ userIds, currencyId, startDate, endDate }: OrderSelection, time: string): Promise<SoldOrder[]> {
    return this.directOrderService.getEntityManager().query(
      `SELECT sold.id, sold.price FROM direct_orders sold LEFT JOIN accounts account ON account.id = sold.account_id
       WHERE sold.deleted_at IS NULL AND sold.owner_id IN (SELECT value FROM json_each(?))
         AND account.currency_id IS ? AND ${time} BETWEEN ? AND ?`,
      [JSON.stringify(userIds), currencyId, startDate, endDate],
    );
  }

  private async findTarget({ userIds, startDate, currencyId }: OrderSelection): Promise<number> {
    const start = parseUtc(startDate);
    const plans = await this.assortmentPlanService.findLocalWhereP(
      allOf(
        live(),
        is('month', this.assortmentPlanService.getMonthId(start.month())),
        is('year', start.year()),
        among('account.owner_id', userIds),
        is('account.currency_id', currencyId),
      ),
      [account],
    );
    return plans.reduce((sum, { total_value }) => sum + (total_value ?? 0), 0);
  }
}
