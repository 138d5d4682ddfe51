/*
 * Links a team member to a target, where both sides are given by an id together with a type. Ids
 * of different types may coincide, so a lookup has to match the type as well as the id.
 */
import { Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'teammembers' })
export class Teammembers extends BaseModel {
  table = 'teammembers';

  @Column({ type: 'int' })
  targetable_id: number;

  @Column({ type: 'text' })
  targetable_type: string;

  @Column({ type: 'int' })
  teammember_id: number;

  @Column({ type: 'text' })
  teammember_type: string;

  @Column({ type: 'int', nullable: true })
  access_id: number | null;

  @Column({ type: 'int', nullable: true })
  role_id: number | null;

  @Column({ type: 'text', nullable: true })
  role_ids: string | null;
}
