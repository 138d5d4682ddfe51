import { type MaintenanceYear, SpecificationSurface } from '../../data/entities/projects';

/** Both years that bound it belong to it. */
export interface Period {
  startYear: number;
  numberOfYears: number;
}

/** Codes by year, as they were stored: a period that is moved takes them along. */
export type Codes = ReadonlyMap<number, string>;

/** Keeps the last year of a scheme in which nothing is due. */
const END = ' ';
const { maintenanceSchemeToObject, maintenanceSchemeToString } = SpecificationSurface.prototype;

export const yearsOf = ({ startYear, numberOfYears }: Period): number[] =>
  Array.from({ length: numberOfYears + 1 }, (_, at) => startYear + at);

export const readCodes = (scheme: string | null): Codes | null =>
  scheme ? new Map(maintenanceSchemeToObject(scheme).map(({ year, value }) => [year, value!])) : null;

/** What stands in the cells of the chosen period, for codes that were read for another. */
export const cellsOf = (codes: Codes, read: Period, chosen: Period): MaintenanceYear[] =>
  yearsOf(chosen).map((year, at) => ({ year, value: codes.get(read.startYear + at) }));

export const withCode = (codes: Codes, read: Period, at: number, code: string): Codes =>
  new Map(codes).set(read.startYear + at, code);

/** The scheme to store. Codes outside the period stay, unless the user has chosen another one. */
export function writeCodes(codes: Codes, read: Period, chosen: Period): string {
  const isLonger = chosen.numberOfYears !== read.numberOfYears;
  if (!isLonger && chosen.startYear === read.startYear) {
    return maintenanceSchemeToString([...codes].map(([year, value]) => ({ year, value })));
  }
  const cells = cellsOf(codes, read, chosen);
  if (isLonger) cells.at(-1)!.value ||= END;
  return maintenanceSchemeToString(cells);
}
