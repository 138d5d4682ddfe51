/*
 * Maps relationship types per country, with a text for each direction, and names one type that
 * code can refer to.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

export enum RelationshipTypeName {
  SHIP_TO = 'SH SHIP TO',
}

@Entity({ name: 'relationship_types' })
export class RelationshipType extends BaseModel {
  table = 'relationship_types';

  @Column({ type: 'text' })
  name: string;

  @Column({ type: 'int' })
  country_id: number;

  /**
   * FROM is an SQL keyword, so handwritten queries must quote this column.
   */
  @Column({ type: 'varchar' })
  from: string;

  @Column({ type: 'varchar' })
  to: string;
}
