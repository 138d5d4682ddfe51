/*
 * Checks through Account how a position is chosen from several coordinate columns.
 */
import { Account } from '.';

// Each row lists China latitude and longitude, then the general pair, then the expected result. In
// the second row the empty longitude spoils the first pair, so '3' and '4' win.
test.each([
  ['both pairs', ['1', '2', '3', '4'], ['1', '2']],
  ['half a China pair', ['1', '', '3', '4'], ['3', '4']],
  ['zero is a coordinate', [null, null, '0', '0'], ['0', '0']],
  ['no whole pair', ['1', null, null, '4'], [null, null]],
])('position of an account: %s', (_, [address_cn_lat, address_cn_lon, address_lat, address_lon], expected) => {
  const account = Object.assign(new Account(), {
    address_cn_lat,
    address_cn_lon,
    address_lat,
    address_lon,
  });
  expect([account.address_latitude, account.address_longitude]).toEqual(expected);
  expect(account.has_valid_location).toBe(expected[0] !== null);
});

// The address_ columns are unset here, so the primary_address_ pair is used.
test('without an address of its own a store is where its account says', () => {
  const store = Object.assign(new Account(), { primary_address_lat: '5', primary_address_lon: '6' });
  expect([store.address_latitude, store.address_longitude]).toEqual(['5', '6']);
});
