import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'user_pre_treatment' })
export class UserPreTreatment extends BaseModel {
  table = 'user_pre_treatment' as const;

  @Column({ type: 'int', nullable: true })
  user_id: number | null;

  @Column({ type: 'int', nullable: true })
  pre_treatment_id: number | null;
}
