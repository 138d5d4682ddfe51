import { Specification, SpecificationSurface } from '.';

test('types are read from numbers and texts alike', () => {
  const specification = Object.assign(new Specification(), {
    type_ids: '[2300002,"2300003"]',
  });
  expect(specification.getTypeIds()).toEqual(['2300002', '2300003']);
  expect([specification.hasNen, specification.hasWarranty, specification.hasMaintenanceScheme]).toEqual([
    true,
    true,
    false,
  ]);
  expect(new Specification().getTypeIds()).toEqual([]);
});

test('a maintenance scheme keeps only years with a code, the blank end mark included', () => {
  const surface = new SpecificationSurface();
  const scheme = surface.maintenanceSchemeToString([
    { year: 2030, value: ' ' },
    { year: 2025, value: 'A' },
    { year: 2026, value: '' },
  ]);
  expect(scheme).toBe('{"2025":"A","2030":" "}');
  expect(surface.maintenanceSchemeToObject(scheme)).toEqual([
    { year: 2025, value: 'A' },
    { year: 2030, value: ' ' },
  ]);
  expect(surface.maintenanceSchemeToObject(scheme, [2026, 2025])).toEqual([
    { year: 2026, value: undefined },
    { year: 2025, value: 'A' },
  ]);
  expect(surface.maintenanceSchemeToObject('', [2025])).toEqual([]);
});
