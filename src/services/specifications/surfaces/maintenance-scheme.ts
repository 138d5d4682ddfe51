import type { PaintingSystem } from '../../../data/entities/catalog';
import type { Specification } from '../../../data/entities/projects';

export type MaintenancePlan = Partial<Pick<Specification, 'maintenance_start_year' | 'maintenance_number_of_years'>>;
export type MaintenanceRhythm = Partial<
  Pick<PaintingSystem, 'maintenance_base' | 'maintenance_check' | 'maintenance_repaint'>
>;

const APPLIED = 'A';
const CHECK = 'C';
const REPAINT = 'H';
/** Keeps the last year of a scheme in which nothing is due. */
const END = ' ';

const interval = (years: number | null | undefined, otherwise: number) => (years && years >= 1 ? years : otherwise);

/** What is due in which year, as JSON text from year to code. */
export function maintenanceScheme(plan: MaintenancePlan, rhythm: MaintenanceRhythm, thisYear: number): string {
  const start = (plan.maintenance_start_year || thisYear) + (rhythm.maintenance_base ?? 0);
  const end = start + (plan.maintenance_number_of_years || 20);
  const check = interval(rhythm.maintenance_check, 5);
  const repaint = interval(rhythm.maintenance_repaint, 10);
  const codes: Record<number, string> = { [start]: APPLIED };
  for (let year = start; year <= end; year += Math.max(check, repaint)) {
    if (year + repaint <= end) codes[year + repaint] = REPAINT;
    if (year + check <= end) codes[year + check] = CHECK;
  }
  codes[end] ??= END;
  return JSON.stringify(codes);
}
