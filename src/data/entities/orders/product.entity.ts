/*
 * Maps the products with their prices, group, price list and ordering data. The class only holds
 * data; the price of an order line is computed in DirectOrderProduct from the line's own price.
 */
import { Column, Entity, Index } from 'typeorm';
import { ValidPeriodModel } from '../../base.model';

@Entity({ name: 'products' })
export class Product extends ValidPeriodModel {
  table = 'products';

  @Index()
  @Column({ type: 'text' })
  name: string;

  @Column({ type: 'text' })
  description: string;

  @Column({ type: 'text', nullable: true })
  remarks: string | null;

  @Column({ type: 'text' })
  external_id: string;

  /**
   * May be null although its currency is required, so a filled currency does not mean that there
   * is a price.
   */
  @Column({ type: 'decimal', nullable: true })
  listprice: number | null;

  @Column({ type: 'text' })
  listprice_currency: string;

  @Column({ type: 'decimal', nullable: true })
  costprice: number | null;

  @Column({ type: 'text' })
  costprice_currency: string;

  @Index()
  @Column({ type: 'int' })
  pricelist_id: number;

  @Column({ type: 'int' })
  status_id: number;

  @Column({ type: 'int', nullable: true })
  volume: number | null;

  /**
   * Required on the product itself, while ProductProductGroup rows can link the same product to
   * further groups.
   */
  @Column({ type: 'int' })
  product_group_id: number;

  @Column({ type: 'int', nullable: true })
  pack_size: number | null;

  @Column({ type: 'decimal', nullable: true })
  loa1: number | null;

  @Column({ type: 'decimal', nullable: true })
  loa2: number | null;

  @Column({ type: 'decimal', nullable: true })
  loa3: number | null;

  @Column({ type: 'decimal', nullable: true })
  loa4: number | null;

  @Column({ type: 'decimal', nullable: true })
  loa5: number | null;

  /**
   * A nullable number, not a boolean: null and 0 are both falsy but differ in strict comparisons.
   */
  @Column({ type: 'tinyint', nullable: true })
  user_discount_allowed: number | null;

  @Index()
  @Column({ type: 'int', nullable: true })
  segment_id: number | null;
}
