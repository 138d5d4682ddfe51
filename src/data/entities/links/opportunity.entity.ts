/*
 * Stores sales opportunities and derives probability, weighted value and the competitor list from
 * the raw columns. The calculated getters build on each other: the two probability columns give
 * the overall percentage, which then weights the yearly value. Values assigned through the
 * calculated setters go to plain fields and do not feed back into those getters. Competitors are
 * kept as text, parsed on reading, written as JSON by the setter and converted once more by a hook
 * before saving.
 */
import { BeforeInsert, BeforeUpdate, Column, Entity } from 'typeorm';
import { toJsonText } from '../../../core/json';
import { BaseModel } from '../../base.model';
import { parseIdList } from '../../id-list';
import { OpportunityClassification } from './opportunity.enums';

@Entity({ name: 'opportunities' })
export class Opportunity extends BaseModel {
  table = 'opportunities';

  @Column({ type: 'int', nullable: true })
  account_id: number | null;

  @Column({ type: 'int', nullable: true })
  project_id: number | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'int', nullable: true })
  type_id: number | null;

  @Column({ type: 'int', nullable: true })
  phase_id: number | null;

  @Column({ type: 'date', nullable: true })
  planned_closing_date: string | null;

  @Column({ type: 'int', nullable: true })
  opportunity_classification_id: number | null;

  @Column({ type: 'int', nullable: true })
  currency_id: number | null;

  @Column({ type: 'int', nullable: true })
  technical_probability_percentage: number | null;

  @Column({ type: 'int', nullable: true })
  estimated_yearly_value: number | null;

  @Column({ type: 'int', nullable: true })
  estimated_yearly_volume: number | null;

  /**
   * Litres and US gallons are separate columns with no conversion between them here; changing one
   * leaves the other as it was.
   */
  @Column({ type: 'decimal', nullable: true })
  est_total_volume_liters: number | null;

  @Column({ type: 'decimal', nullable: true })
  est_total_volume_us_gallons: number | null;

  @Column({ type: 'int', nullable: true })
  market_segment_level_1_id: number | null;

  @Column({ type: 'int', nullable: true })
  opportunity_category: number | null;

  @Column({ type: 'int', nullable: true })
  volume_unit_id: number | null;

  @Column({ type: 'int', nullable: true })
  commercial_probability_percentage: number | null;

  @Column({ type: 'text', nullable: true })
  description: string | null;

  @Column({ type: 'int', nullable: true })
  competitor_brand_id: number | null;

  /**
   * The planned_start dates have a start counterpart with the same ending for the same four
   * phases, so a phase added to one set needs its partner in the other.
   */
  @Column({ type: 'date', nullable: true })
  planned_start_gain_commitment: string | null;

  @Column({ type: 'date', nullable: true })
  planned_start_implement: string | null;

  @Column({ type: 'date', nullable: true })
  planned_start_analyze_needs: string | null;

  @Column({ type: 'date', nullable: true })
  planned_start_deliver_business_proposal: string | null;

  @Column({ type: 'date', nullable: true })
  start_analyze_needs: string | null;

  @Column({ type: 'date', nullable: true })
  start_gain_commitment: string | null;

  @Column({ type: 'date', nullable: true })
  start_implement: string | null;

  @Column({ type: 'date', nullable: true })
  start_deliver_business_proposal: string | null;

  @Column({ type: 'int', nullable: true })
  price_list_id: number | null;

  @Column({ type: 'text', nullable: true })
  pipeline_phase: string | null;

  @Column({ type: 'int', nullable: true })
  sales_method_id: number | null;

  @Column({ type: 'int', nullable: true })
  year_1_percentage: number | null;

  @Column({ type: 'int', nullable: true })
  year_2_percentage: number | null;

  @Column({ type: 'int', nullable: true })
  year_3_percentage: number | null;

  @Column({ type: 'int', nullable: true })
  year_4_percentage: number | null;

  @Column({ type: 'int', nullable: true })
  year_5_percentage: number | null;

  @Column({ type: 'int', nullable: true })
  ibp_demand_plan_id: number | null;

  @Column({ type: 'int', nullable: true })
  close_reason_id: number | null;

  @Column({ type: 'text', nullable: true })
  close_reason: string | null;

  @Column({ type: 'int', default: 0 })
  specification_approved: number;

  @Column({ type: 'int', default: 0 })
  secured: number;

  @Column({ type: 'int', nullable: true })
  status_id: number | null;

  @Column({ type: 'text', nullable: true })
  smu: string | null;

  @Column({ type: 'int', nullable: true })
  deal_velocity: number | null;

  @Column({ type: 'int', nullable: true })
  originating_lead_id: number | null;

  @Column({ type: 'int', nullable: true })
  primary_vh_brand_id: number | null;

  @Column({ type: 'int', nullable: true })
  duration: number | null;

  @Column({ type: 'text', nullable: true })
  competitors_ids: string | null;

  @Column({ type: 'int', nullable: true })
  sub_bu_owner_id: number | null;

  @Column({ type: 'int', nullable: true })
  product_category_id: number | null;

  @Column({ type: 'int', nullable: true })
  product_sub_category_id: number | null;

  @Column({ type: 'int', nullable: true })
  function_id: number | null;

  @Column({ type: 'int', nullable: true })
  chemistry_id: number | null;

  @Column({ type: 'int', nullable: true })
  solvent_technology_id: number | null;

  @Column({ type: 'int', nullable: true })
  curing_technology_id: number | null;

  @Column({ type: 'int', nullable: true })
  legacy_system_id: number | null;

  @Column({ type: 'int', nullable: true })
  lost_to_competitor_id: number | null;

  /**
   * Has no Column decorator, so TypeORM neither loads nor saves it; it stays undefined until
   * something assigns it.
   */
  probability_percentage?: number;

  probability_adjusted_yearly_value?: number;

  /**
   * Parses the text on each read. Pushing to the returned list does not reach the column; assign a
   * whole list to change it.
   */
  get competitors(): number[] {
    return parseIdList(this.competitors_ids);
  }

  /**
   * Writes JSON text, so [3, 7] is stored as '[3,7]' and an empty list as '[]' rather than null.
   */
  set competitors(ids: number[]) {
    this.competitors_ids = JSON.stringify(ids);
  }

  /**
   * Multiplying two percentages gives a value 100 times too large for a percentage, hence the
   * division: 50 and 40 give 2000 / 100 = 20. A missing percentage counts as 0 and makes the
   * result 0. Nothing is rounded, so 33 and 50 give 16.5.
   */
  get overall_probability_calc(): number {
    return ((this.technical_probability_percentage ?? 0) * (this.commercial_probability_percentage ?? 0)) / 100;
  }

  get probability_percentage_calc(): number {
    return this.overall_probability_calc;
  }

  /**
   * Accepts a value without changing the matching getter, which goes on computing from the two
   * percentage columns.
   */
  set probability_percentage_calc(value: number) {
    this.probability_percentage = value;
  }

  /**
   * Here the division turns the percentage into a fraction: a yearly value of 10000 at 20 percent
   * gives 2000. A null yearly value counts as 0.
   */
  get probability_adjusted_yearly_value_calc(): number {
    return ((this.estimated_yearly_value ?? 0) * this.overall_probability_calc) / 100;
  }

  set probability_adjusted_yearly_value_calc(value: number) {
    this.probability_adjusted_yearly_value = value;
  }

  /**
   * An opportunity without a classification is neither temporary nor continuous; both checks then
   * give false.
   */
  get is_classification_temporary(): boolean {
    return this.opportunity_classification_id === OpportunityClassification.TEMPORARY_CONTRACT_PROJECT;
  }

  get is_classification_continous(): boolean {
    return this.opportunity_classification_id === OpportunityClassification.CONTINUOUS;
  }

  /**
   * TypeORM runs this on the entity before it is inserted or updated, which covers text assigned
   * directly to competitors_ids as well as text from the setter. A bulk update through a query
   * builder has no entity to run it on.
   */
  @BeforeInsert()
  @BeforeUpdate()
  convertCompetitorIdsAttribute(): void {
    // Null and empty text are left as they are, while '[]' counts as text and is converted.
    if (this.competitors_ids) this.competitors_ids = toJsonText(this.competitors_ids);
  }
}
