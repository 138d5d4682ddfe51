import { BeforeInsert, BeforeUpdate, Column, Entity } from 'typeorm';
import { BaseModel } from '../../base.model';
import { idListText, parseIdList } from '../../id-list';
import { VisitStatus } from './visit.enums';

/** What stands for a check-in or check-out that was not done, beside nothing. */
export const NOT_YET = ['N/A', '0000-00-00 00:00:00'];

export const isTimeSet = (time: string | null | undefined): boolean => !!time && !NOT_YET.includes(time);

@Entity({ name: 'visits' })
export class Visit extends BaseModel {
  table = 'visits' as const;

  @Column({ type: 'int', default: 0 })
  project_id: number;

  @Column({ type: 'int', nullable: true })
  account_id: number | null;

  @Column({ type: 'int', nullable: true })
  status_id: number | null;

  @Column({ type: 'date', nullable: true })
  checkin_datetime: string | null;

  @Column({ type: 'varchar', nullable: true })
  checkin_latitude: string | null;

  @Column({ type: 'varchar', nullable: true })
  checkin_longitude: string | null;

  @Column({ type: 'date', nullable: true })
  checkout_datetime: string | null;

  @Column({ type: 'varchar', nullable: true })
  checkout_latitude: string | null;

  @Column({ type: 'varchar', nullable: true })
  checkout_longitude: string | null;

  @Column({ type: 'varchar', default: '' })
  visit_notes: string;

  @Column({ type: 'int', nullable: true })
  subject_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  location: string | null;

  @Column({ type: 'varchar', nullable: true })
  external_id: string | null;

  @Column({ type: 'int', default: 0 })
  activity_type_id: number;

  @Column({ type: 'int', nullable: true })
  primary_campaign_id: number | null;

  @Column({ type: 'varchar', default: '' })
  pre_visit_checks: string;

  @Column({ type: 'int', default: 0 })
  develop_the_relationship: number;

  @Column({ type: 'int', default: 0 })
  validate_need: number;

  @Column({ type: 'varchar', default: '' })
  potential_needs: string;

  @Column({ type: 'varchar', default: '' })
  actions_description: string;

  @Column({ type: 'varchar', default: '' })
  for_who: string;

  @Column({ type: 'varchar', default: '' })
  actions_plan: string;

  @Column({ type: 'int', default: 0 })
  make_proposal: number;

  @Column({ type: 'int', default: 0 })
  solve_problem: number;

  @Column({ type: 'varchar', default: '' })
  problem_description: string;

  @Column({ type: 'varchar', default: '' })
  solution_plan: string;

  @Column({ type: 'varchar', default: '' })
  information_and_actions: string;

  @Column({ type: 'int', default: 0 })
  objective_achieved_state_id: number;

  @Column({ type: 'varchar', default: '' })
  objective_achieved_comments: string;

  @Column({ type: 'varchar', nullable: true })
  activity_type_ids: string | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  recurring_visit_id: number | null;

  @Column({ type: 'int', default: 0 })
  is_o365: number;

  @Column({ type: 'int', nullable: true })
  sales_done_in_visit: number | null;

  @Column({ type: 'int', nullable: true })
  visit_plan_id: number | null;

  @Column({ type: 'varchar', nullable: true })
  visit_plan_uuid: string | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  sort_order: number | null;

  @Column({ type: 'int', default: 0 })
  sync_to_o365: number;

  @Column({ type: 'int', default: 0 })
  distance_check_disabled: number;

  @Column({ type: 'int', nullable: true })
  rejection_reason_id: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  checked_out_automatically: number | null;

  get activity_types(): number[] {
    return parseIdList(this.activity_type_ids);
  }

  set activity_types(ids: number[]) {
    this.activity_type_ids = JSON.stringify(ids);
  }

  get is_checkin_done(): boolean {
    return isTimeSet(this.checkin_datetime);
  }

  get is_checkout_done(): boolean {
    return isTimeSet(this.checkout_datetime) || this.checked_out_automatically === 1;
  }

  canDelete(userId: number): boolean {
    return (
      this.owner_id === userId && this.status_id !== VisitStatus.REJECTED && this.status_id !== VisitStatus.COMPLETED
    );
  }

  @BeforeInsert()
  convertActitvityTypes(): void {
    this.activity_type_ids = idListText(this.activity_type_ids) || '[]';
  }

  /** A changed record may hold only some columns: a missing list must stay missing. */
  @BeforeUpdate()
  convertChangedActivityTypes(): void {
    if (this.activity_type_ids) this.activity_type_ids = idListText(this.activity_type_ids);
  }
}
