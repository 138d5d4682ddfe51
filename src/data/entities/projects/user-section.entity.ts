import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'user_section' })
export class UserSection extends BaseModel {
  table = 'user_section' as const;

  @Column({ type: 'int', nullable: true })
  user_id: number | null;

  @Column({ type: 'int', nullable: true })
  section_id: number | null;
}
