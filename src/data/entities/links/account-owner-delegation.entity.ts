/*
 * Links an owner delegation to an account, one pair per row; either id may be null.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'account_owner_delegation' })
export class AccountOwnerDelegation extends BaseModel {
  table = 'account_owner_delegation';

  @Column({ type: 'int', nullable: true })
  owner_delegation_id: number | null;

  @Column({ type: 'int', nullable: true })
  account_id: number | null;
}
