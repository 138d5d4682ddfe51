import { Column } from 'typeorm';
import { BaseModel } from '../../base.model';

/** A check taken in a store during a visit. The misspelt columns are named as the server names them. */
export abstract class InStoreSurvey extends BaseModel {
  @Column({ type: 'date', nullable: true })
  taken_datetime: string | null;

  @Column({ type: 'int', nullable: true })
  status_is: number | null;

  @Column({ type: 'int', nullable: true })
  pricelist_id: number | null;

  @Column({ type: 'text', nullable: true })
  desription: string | null;

  @Column({ type: 'int', nullable: true })
  visit_id: number | null;
}
