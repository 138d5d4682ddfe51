import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'approvals' })
export class Approval extends BaseModel {
  table = 'approvals' as const;

  @Column({ type: 'int' })
  type_id: number;

  @Column({ type: 'int' })
  status_id: number;

  @Column({ type: 'int' })
  order: number;

  @Column({ type: 'int' })
  approver_id: number;

  @Column({ type: 'text' })
  approvable_type: string;

  @Column({ type: 'int', nullable: true })
  approvable_id: number | null;

  @Column({ type: 'text' })
  comment: string;

  @Column({ type: 'text', nullable: true })
  approval_config_key: string | null;

  @Column({ type: 'text', nullable: true })
  reassign_user_uuid: string | null;
}
