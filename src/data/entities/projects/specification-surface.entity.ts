/*
 * Maps the surfaces of a building part with a painting system and an alternative one. Maintenance
 * schemes are stored as JSON text that maps years to codes; two methods convert between that text
 * and a list of years. They work on their arguments alone, so the caller chooses the main or the
 * alternative column and stores the result.
 */
import { Column, Entity } from 'typeorm';
import { parseJson } from '../../../core/json';
import { BaseModel } from '../../base.model';

export interface MaintenanceYear {
  year: number;
  value?: string;
}

@Entity({ name: 'specification_surfaces' })
export class SpecificationSurface extends BaseModel {
  table = 'specification_surfaces' as const;

  @Column({ type: 'text', nullable: true })
  specification_building_part_uuid: string | null;

  @Column({ type: 'text', nullable: true })
  name: string | null;

  @Column({ type: 'int', nullable: true })
  m2: number | null;

  @Column({ type: 'int', nullable: true })
  painting_system_id: number | null;

  @Column({ type: 'text', nullable: true })
  painting_system_name: string | null;

  @Column({ type: 'text', nullable: true })
  painting_system_description: string | null;

  @Column({ type: 'text', nullable: true })
  top_coat_name: string | null;

  @Column({ type: 'int', nullable: true })
  alternative_painting_system_id: number | null;

  @Column({ type: 'text', nullable: true })
  alternative_painting_system_name: string | null;

  @Column({ type: 'text', nullable: true })
  alternative_painting_system_description: string | null;

  @Column({ type: 'text', nullable: true })
  alternative_top_coat_name: string | null;

  @Column({ type: 'text', nullable: true })
  comments: string | null;

  @Column({ type: 'int', nullable: true })
  warranty: number | null;

  @Column({ type: 'text', nullable: true })
  maintenance_years: string | null;

  @Column({ type: 'text', nullable: true })
  alternative_maintenance_years: string | null;

  /**
   * Years without a value are dropped: 2025 with 'A' and 2026 without a value give {"2025":"A"}.
   * If a year occurs twice, the last one wins.
   */
  maintenanceSchemeToString(entries: MaintenanceYear[]): string {
    return JSON.stringify(
      Object.fromEntries(entries.filter(entry => entry.value).map(({ year, value }) => [year, value])),
    );
  }

  /** The given years, or every year of the scheme that has a code. */
  maintenanceSchemeToObject(scheme: string | null, years: number[] = []): MaintenanceYear[] {
    // An empty scheme gives an empty list, even when years are passed.
    if (!scheme) return [];
    const codes = parseJson<Record<string, string>>(scheme, {});
    // Keeps the order of the given years, and those without a code stay in with an undefined
    // value.
    if (years.length) return years.map(year => ({ year, value: codes[year] }));
    // Object keys are texts, so the years are turned back into numbers.
    return Object.entries(codes)
      .filter(([, value]) => value)
      .map(([year, value]) => ({ year: Number(year), value }));
  }
}
