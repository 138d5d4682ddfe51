/*
 * Maps the score cards of a score, one row per score item. Each card holds a begin, advanced and
 * end score, and each of these has a text key beside it.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'specification_nen_score_cards' })
export class SpecificationNenScoreCard extends BaseModel {
  table = 'specification_nen_score_cards';

  @Column({ type: 'int', nullable: true })
  specification_nen2767_score_id: number | null;

  /**
   * The parent can be given by uuid or by id; both may be null, so check which one is filled.
   */
  @Column({ type: 'varchar', nullable: true })
  specification_nen2767_score_uuid: string | null;

  @Column({ type: 'int' })
  nen2767_score_item_id: number;

  @Column({ type: 'int', nullable: true })
  number: number | null;

  @Column({ type: 'varchar', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  begin_score: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  advanced_score: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  end_score: number | null;

  @Column({ type: 'varchar', nullable: true })
  comment: string | null;

  /**
   * The keys have no default, whereas the scores default to 0.
   */
  @Column({ type: 'varchar', nullable: true })
  begin_score_key: string | null;

  @Column({ type: 'varchar', nullable: true })
  advanced_score_key: string | null;

  @Column({ type: 'varchar', nullable: true })
  end_score_key: string | null;
}
