import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'user_painting_system' })
export class UserPaintingSystem extends BaseModel {
  table = 'user_painting_system' as const;

  @Column({ type: 'int', nullable: true })
  user_id: number | null;

  @Column({ type: 'int', nullable: true })
  painting_system_id: number | null;
}
