import type { DirectOrder } from '../../data/entities/orders';

export interface ProductSegment {
  id: string;
  name: string;
  color: string;
}

/** What a segment has sold. */
export interface SegmentValue {
  parent: string;
  total: number;
  color: string;
  name: string;
  /** Share of the orders' value in percent. */
  value: number;
}

/** The two levels of a treemap. */
export type SegmentNode = ProductSegment | SegmentValue;

const segment = (name: string, color: string): ProductSegment => ({ id: name, name, color });

export const productSegments: ReadonlyMap<number, ProductSegment> = new Map([
  [410007, segment('PIP', '#fd7f6f')],
  [410008, segment('PEP', '#7eb0d5')],
  [410009, segment('WMC', '#b2e061')],
  [410010, segment('MIP', '#bd7ebe')],
  [410011, segment('MEP', '#ffb55a')],
  [410012, segment('ECN', '#ffee65')],
  [410013, segment('DST', '#beb9db')],
  [410014, segment('PTY', '#fdcce5')],
  [410015, segment('OPD', '#8bd3c7')],
  [410016, segment('WTP', '#b30000')],
  [410017, segment('PCO', '#7c1158')],
  [410018, segment('OTH', '#4421af')],
]);

export interface SoldSegment {
  id: number | null;
  total: number;
}

export const sumPrices = (orders: readonly Pick<DirectOrder, 'price'>[]): number =>
  orders.reduce((sum, { price }) => sum + (Number(price) || 0), 0);

/** All segments, then what was sold of them. Products of no known segment show nowhere. */
export function segmentNodes(sold: readonly SoldSegment[], orderValue: number): SegmentNode[] {
  const totals = new Map(sold.map(({ id, total }) => [id, total]));
  const values = [...productSegments].flatMap(([id, { name, color }]) => {
    const total = totals.get(id);
    if (total === undefined) return [];
    const value = orderValue ? Number(((total / orderValue) * 100).toFixed(2)) : 0;
    return [{ parent: name, total, color, name: `${Math.round(total).toLocaleString()} (${value}%)`, value }];
  });
  return [...productSegments.values(), ...values];
}
