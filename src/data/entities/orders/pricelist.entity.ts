/*
 * Maps price lists, each tied to a country, a type and a currency, on top of ValidPeriodModel.
 */
import { Column, Entity } from 'typeorm';
import { ValidPeriodModel } from '../../base.model';

@Entity({ name: 'pricelists' })
export class Pricelist extends ValidPeriodModel {
  table = 'pricelists';

  @Column({ type: 'text' })
  name: string;

  @Column({ type: 'int' })
  status_id: number;

  @Column({ type: 'int' })
  country_id: number;

  @Column({ type: 'int' })
  type_id: number;

  @Column({ type: 'int' })
  currency_id: number;

  /**
   * The only reference here that may be null; the others are required.
   */
  @Column({ type: 'int', nullable: true })
  division_id: number | null;
}
