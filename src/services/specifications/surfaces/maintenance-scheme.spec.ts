import { maintenanceScheme } from './maintenance-scheme';

/** Years after the start, with their codes. */
const relative = (scheme: string, start: number) =>
  Object.entries(JSON.parse(scheme) as Record<string, string>)
    .map(([year, code]) => `${Number(year) - start}${code}`)
    .join(',');

it.each([
  { check: 5, repaint: 10, years: 20, scheme: '0A,5C,10H,15C,20H' },
  { check: 3, repaint: 7, years: 20, scheme: '0A,3C,7H,10C,14H,17C,20 ' },
  { check: 10, repaint: 10, years: 20, scheme: '0A,10C,20C' },
  { check: 8, repaint: 3, years: 20, scheme: '0A,3H,8C,11H,16C,19H,20 ' },
  { check: 3, repaint: 10, years: 20, scheme: '0A,3C,10H,13C,20H' },
  { check: null, repaint: null, years: 1, scheme: '0A,1 ' },
  { check: 0, repaint: -4, years: 0, scheme: '0A,5C,10H,15C,20H' },
])('checks every $check and repaints every $repaint of $years years', ({ check, repaint, years, scheme }) => {
  const plan = { maintenance_start_year: 2030, maintenance_number_of_years: years };
  const made = maintenanceScheme(plan, { maintenance_check: check, maintenance_repaint: repaint }, 2026);
  expect(relative(made, 2030)).toBe(scheme);
});

it('starts this year without a start year, later by the base of the system, and holds no spaces between members', () => {
  const rhythm = { maintenance_base: 3, maintenance_check: 5, maintenance_repaint: 10 };
  expect(maintenanceScheme({ maintenance_number_of_years: 5 }, rhythm, 2026)).toBe('{"2029":"A","2034":"C"}');
});
