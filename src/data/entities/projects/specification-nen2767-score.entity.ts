/*
 * Maps the scores of a specification: three numbers by severity and a written conclusion.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'specification_nen2767_scores' })
export class SpecificationNen2767Score extends BaseModel {
  table = 'specification_nen2767_scores' as const;

  @Column({ type: 'int' })
  specification_id: number;

  @Column({ type: 'int' })
  base_id: number;

  /**
   * Null is allowed despite the default of 0, so sums over the three numbers need a fallback.
   */
  @Column({ type: 'int', nullable: true, default: 0 })
  minor: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  serious: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  major: number | null;

  @Column({ type: 'varchar', nullable: true })
  conclusion: string | null;
}
