import { BeforeInsert, BeforeUpdate, Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';

@Entity({ name: 'surveys' })
export class Survey extends BaseModel {
  table = 'surveys';

  @Column({ type: 'varchar', nullable: true })
  title: string | null;

  @Column({ type: 'int', nullable: true })
  project_id: number | null;

  @Column({ type: 'int', nullable: true })
  active: number | null;

  @Column({ type: 'int', nullable: true })
  channel_id: number | null;

  @Column({ type: 'int', nullable: true })
  country_id: number | null;

  @Column({ type: 'int', nullable: true })
  type_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  sfa_store_types_ids: string | null;

  /** Null marks a survey that is not for stores, so an empty list becomes null. */
  @BeforeInsert()
  @BeforeUpdate()
  convertStoreTypes(): void {
    const ids: unknown = this.sfa_store_types_ids;
    if (Array.isArray(ids)) this.sfa_store_types_ids = ids.length ? JSON.stringify(ids) : null;
  }
}
