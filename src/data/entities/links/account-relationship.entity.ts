/*
 * Relates one account to another under a relationship type. The two accounts sit in different
 * columns, so finding all relations of an account means searching both.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'account_relationships' })
export class AccountRelationship extends BaseModel {
  table = 'account_relationships';

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'int' })
  account_id: number;

  @Column({ type: 'int' })
  rel_account_id: number;

  @Column({ type: 'int' })
  relationship_type_id: number;
}
