/*
 * Maps the lines of a direct order and computes what a line costs. The stored price and total
 * discount give unit_price, which total_price multiplies by the quantity.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'direct_order_products' })
export class DirectOrderProduct extends BaseModel {
  table = 'direct_order_products' as const;

  @Column({ type: 'int', nullable: true })
  direct_order_id: number | null;

  /**
   * Both this and direct_order_id may be null, so neither reference alone is certain to be filled.
   */
  @Column({ type: 'text', nullable: true })
  direct_order_uuid: string | null;

  @Column({ type: 'int' })
  product_id: number;

  @Column({ type: 'int' })
  quantity: number;

  @Column({ type: 'decimal', nullable: true, default: 0 })
  price: number | null;

  @Column({ type: 'decimal', nullable: true, default: 0 })
  pricing_rule_discount_percentage: number | null;

  @Column({ type: 'decimal', nullable: true, default: 0 })
  user_discount_percentage: number | null;

  @Column({ type: 'decimal', nullable: true, default: 0 })
  total_discount_percentage: number | null;

  @Column({ type: 'int', nullable: true })
  product_color_id: number | null;

  /**
   * Only the total discount counts, not its two companions: 20 less 15% is 17. Nothing is rounded.
   */
  get unit_price(): number {
    return ((this.price ?? 0) / 100) * (100 - (this.total_discount_percentage ?? 0));
  }

  get total_price(): number {
    return (this.quantity ?? 0) * this.unit_price;
  }
}
