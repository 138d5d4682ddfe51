/*
 * Maps the specifications of a project and answers which types each one has. The types are a JSON
 * list in type_ids; getTypeIds reads it, setTypeIds replaces it, and the yes-or-no getters go
 * through hasType. Nothing is cached, so a new list counts from the next read.
 */
import { Column, Entity } from 'typeorm';
import { parseJson } from '../../../core/json';
import { BaseModel } from '../../base.model';
import { SpecificationType } from './specification.enums';

@Entity({ name: 'specifications' })
export class Specification extends BaseModel {
  table = 'specifications' as const;

  @Column({ type: 'int' })
  project_id: number;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'int', nullable: true })
  system_set_id: number | null;

  @Column({ type: 'text', nullable: true })
  type_ids: string | null;

  @Column({ type: 'int', nullable: true })
  is_open: number | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  total_paint_value: number | null;

  @Column({ type: 'date', nullable: true })
  date_advise: string | null;

  @Column({ type: 'date', nullable: true })
  date_visit: string | null;

  @Column({ type: 'date', nullable: true })
  date_due: string | null;

  @Column({ type: 'text', nullable: true })
  visit_notes: string | null;

  @Column({ type: 'int', nullable: true, default: 0 })
  needs_sync: number | null;

  @Column({ type: 'int', nullable: true })
  maintenance_start_year: number | null;

  @Column({ type: 'int', nullable: true })
  maintenance_number_of_years: number | null;

  @Column({ type: 'int', nullable: true })
  version: number | null;

  /**
   * Gives is_open as text, with an empty text for null.
   */
  get status(): string {
    return String(this.is_open ?? '');
  }

  /**
   * Number('') is 0, so writing back the empty text of a null is_open stores 0, not null.
   */
  set status(value: string) {
    this.is_open = Number(value);
  }

  get hasNen(): boolean {
    return this.hasType(SpecificationType.NEN);
  }

  get hasWarranty(): boolean {
    return this.hasType(SpecificationType.WARRANTY);
  }

  get hasMaintenanceScheme(): boolean {
    return this.hasType(SpecificationType.MAINTENANCE_SCHEME);
  }

  get isVisitReport(): boolean {
    return this.hasType(SpecificationType.VISIT_REPORT);
  }

  /**
   * Ids may be stored as numbers or texts, so [1,"2"] reads as '1' and '2'. The result is a new
   * array; changing it has no effect until it goes through setTypeIds.
   */
  getTypeIds(): string[] {
    return parseJson<(string | number)[]>(this.type_ids, []).map(String);
  }

  setTypeIds(ids: (string | number)[]): void {
    this.type_ids = JSON.stringify(ids);
  }

  /**
   * Both sides are compared as text, because includes is strict and would not match 1 with '1'.
   */
  hasType(type: SpecificationType): boolean {
    return this.getTypeIds().includes(String(type));
  }
}
