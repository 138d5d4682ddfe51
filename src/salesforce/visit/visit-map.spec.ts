/*
 * Checks which point visitMap centres on and when it draws the store. Each case spreads an account
 * fixture and a store fixture into one visit, so that one place at a time can be known or missing.
 */
import { visitMap } from './visit-map';

const account = { status_id: 350001, account_primary_address_lat: '10.5', account_primary_address_lon: '106.5' };
const store = { address_lat: '10.6', address_lon: '106.6', address_address: '12 <i>Lê Lợi</i>' };
/**
 * A latitude of '0' without a longitude counts as an unknown place. The map then falls back to the
 * user, even where the store itself has a point.
 */
const noAccount = { status_id: 350001, account_primary_address_lat: '0', account_primary_address_lon: null };
const noStore = { address_lat: null, address_lon: null, address_address: null };
const user = { latitude: 11, longitude: 107 };

test.each([
  ['store', { ...account, ...store }, user, { lat: 10.6, lon: 106.6 }],
  ['account without its address', { ...account, ...noStore }, user, { lat: 10.5, lon: 106.5 }],
  ['user', { ...noAccount, ...store }, user, { lat: 11, lon: 107 }],
  ['fixed point', { ...noAccount, ...noStore }, null, { lat: 20.7501197, lon: 73.7215751 }],
])('the map shows the %s', (_name, visit, position, center) => {
  expect(visitMap(visit, position, 'here').center).toEqual(center);
});

test('only a store whose place is known has a marker and a circle', () => {
  // toMatchObject also compares the length of arrays, so the empty lists prove that nothing is
  // drawn.
  expect(visitMap({ ...account, ...noStore }, null, 'here')).toMatchObject({ markers: [], circles: [] });
  expect(visitMap({ ...account, ...store }, user, 'here')).toMatchObject({
    markers: [
      { kind: 'self', text: 'here' },
      { kind: 'place', text: '12 <i>Lê Lợi</i>', open: true },
    ],
    circles: [{ lat: 10.6, lon: 106.6, radius: 100 }],
  });
});
