/*
 * Stores weighted score items, each tied to a classification and a base by id.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

/**
 * The ids are written out, so reordering the members does not change them.
 */
export enum Nen2767Classification {
  MINOR = 2400001,
  MAJOR = 2400002,
  SERIOUS = 2400003,
}

@Entity({ name: 'nen2767_score_items' })
export class Nen2767ScoreItem extends BaseModel {
  table = 'nen2767_score_items';

  @Column({ type: 'int' })
  classification_id: number;

  @Column({ type: 'int' })
  base_id: number;

  @Column({ type: 'varchar' })
  description: string;

  @Column({ type: 'int' })
  weight: number;
}
