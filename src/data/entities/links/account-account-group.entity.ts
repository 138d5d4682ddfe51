/*
 * Links accounts to account groups, with both ids required and an optional remark that belongs to
 * the link itself.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'account_account_groups' })
export class AccountAccountGroup extends BaseModel {
  table = 'account_account_groups';

  @Column({ type: 'int' })
  account_id: number;

  @Column({ type: 'int' })
  account_group_id: number;

  @Column({ type: 'text', nullable: true })
  remarks: string | null;
}
