import { currencyId } from './accounts.ts';
import type { Random } from './random.ts';
import { itemId, itemIds } from './std-lists.ts';
import { location, territories } from './territory.ts';
import type { Team } from './users.ts';
import { countryId } from './words/countries.ts';
import { date, type Stored, type World } from './world.ts';

const kinds = [
  ['Renovation', 'Apartment building'],
  ['Exterior painting', 'Terraced houses'],
  ['New build', 'School'],
  ['Maintenance', 'Care home'],
  ['Refurbishment', 'Office'],
  ['Restoration', 'Monument'],
] as const;

const sites = [
  'Lindenhof',
  'De Wilgen',
  'Zonnehof',
  'Parkzicht',
  'De Baken',
  'Havenkwartier',
  'Molenwijk',
  'Het Kompas',
  'Waterpoort',
  'De Vlinder',
  'Oude Raadhuis',
  'Kastanjelaan',
  'Rietvelden',
  'De Meent',
  'Stationskwartier',
  'Vondelhof',
];

const furtherSites = [
  'Het Baken',
  'Sterrenburg',
  'De Componist',
  'Vogelbuurt',
  'Oosterpoort',
  'De Witte Dame',
  'Kloosterhof',
  'Zuiderzicht',
  'De Driehoek',
  'Muntplein',
  'Tuindorp',
  'De Ark',
];

export function addProjects(world: World, { by }: Team): void {
  const random = world.random('projects');
  const names = [...sites, ...sites.map(name => `${name} II`), ...furtherSites];
  for (const [at, site] of names.entries()) {
    const project = addProject(world, site, kinds[at % kinds.length]!, random);
    project.owner_id = random.chance(0.5) ? by['adviser']!.id : by['demo']!.id;
  }
}

/** Somewhere in the country, unless the columns say where. */
export function addProject(
  world: World,
  site: string,
  [work, type]: readonly [work: string, type: string],
  random: Random,
  columns: Record<string, unknown> = {},
): Stored {
  const territory = territories[world.edition];
  const place = random.pick(territory.places);
  const { street, housenumber, postalcode, city, province, district, lat, lon } = location(territory, place, random);
  const start = random.int(-200, 150);
  const value = random.int(4, 160) * 1000;
  return world.add('projects', {
    name: `${site}, ${city}: ${work.toLowerCase()}`,
    street: `${street} ${housenumber}`,
    postalcode,
    city,
    province,
    district,
    lat,
    lon,
    state: null,
    country_id: countryId[world.edition],
    description: `${type} with ${random.int(8, 140)} units.`,
    status_id: itemId(
      'SelectionProjectStatus',
      start < -100 ? 'Completed' : start < 0 ? 'In progress' : 'In preparation',
    ),
    primary_vh_brand_id: random.pick(itemIds('SelectionPrimaryVhBrands')),
    type_id: itemId('SelectionProjectType', type),
    region_of_sales_id: place.region,
    external_id: `P${random.digits(6)}`,
    total_paint_value: value,
    total_paint_value_currency: 'EUR',
    gross_development_value: value * random.int(20, 60),
    gross_development_value_currency_id: currencyId(world),
    paint_lifecycle_id: itemId('SelectionProjectPaintLifecycle', work === 'New build' ? 'New build' : 'Maintenance'),
    industry_sector_id: random.pick(itemIds('SelectionProjectIndustrySector')),
    painting_start_date: date(world.day(start)),
    painting_end_date: date(world.day(start + random.int(30, 120))),
    suggested_repaint_date: date(world.day(start + 7 * 365)),
    funding_id: random.pick(itemIds('SelectionProjectFunding')),
    paint_development_percentage_calculated: random.int(0, 20) * 5,
    ...columns,
  });
}
