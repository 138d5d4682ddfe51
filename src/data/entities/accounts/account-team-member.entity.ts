import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'account_teammembers' })
export class AccountTeamMember extends BaseModel {
  table = 'account_teammembers';

  @Column({ type: 'int' })
  account_id: number;

  @Column({ type: 'int' })
  user_id: number;

  @Column({ type: 'int' })
  access_id: number;
}
