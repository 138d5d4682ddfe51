import { EMPTY } from 'rxjs';
import { Specification, SpecificationType } from '../../data/entities/projects';
import { Network } from '../../platform/network';
import { openScreen, rowsOf } from '../../testing/screen';
import { SpecificationTabs } from './specification-tabs.page';

const everyTab = [
  'building_parts',
  'sections',
  'surface',
  'maintenance_scheme',
  'nen_items',
  'warranty',
  'reports',
].map(tab => `read_${tab}_tab_brisco_app`);
const { KIS, MAINTENANCE_SCHEME, NEN, WARRANTY } = SpecificationType;

test.each([
  { about: 'the user may open one page only', types: [NEN, WARRANTY], permissions: [], tabs: ['Specification Detail'] },
  {
    about: 'pages of other types and, without a network, the reports are left out',
    types: [KIS, NEN],
    permissions: everyTab,
    online: false,
    tabs: ['Specification Detail', 'Building Parts', 'Sections', 'Surfaces', 'NEN2767'],
  },
  {
    about: 'a user with all permissions',
    types: [MAINTENANCE_SCHEME, WARRANTY],
    permissions: everyTab,
    tabs: [
      ...['Specification Detail', 'Building Parts', 'Sections', 'Surfaces'],
      ...['Maintenance Scheme', 'Warranty', 'Reports'],
    ],
  },
])('tabs: $about', async ({ types, permissions, online = true, tabs }) => {
  const screen = await openScreen(SpecificationTabs, {
    edition: 'crm',
    permissions,
    params: { uuid: 's1' },
    rows: [rowsOf(Specification, { uuid: 's1', type_ids: JSON.stringify(types) })],
    providers: online ? [] : [{ provide: Network, useValue: { online, changes: EMPTY } }],
  });
  expect(screen.texts('nav button')).toEqual(tabs);
});
