import { Account, Address } from '../../data/entities/accounts';
import { DevicePosition, PositionError } from '../../platform/device-position';
import { openScreen, rowsOf } from '../../testing/screen';
import { MapViewComponent } from './map-view.modal';

const open = (accountIds: number[], position?: Promise<{ latitude: number; longitude: number }>) => {
  const getCurrentPosition = async () => {
    if (!position) throw new PositionError(1, 'denied');
    return { coords: await position };
  };
  return openScreen(MapViewComponent, {
    inputs: { accountIds },
    providers: [{ provide: DevicePosition, useValue: { getCurrentPosition } }],
    rows: [
      rowsOf(
        Account,
        { uuid: 'a', id: 1, name: 'Kleur', primary_address_lat: '39.9', primary_address_lon: '116.4' },
        { uuid: 'b', id: 2, name: 'Kwast' },
        { uuid: 'c', id: 3, name: 'Nowhere' },
      ),
      // The pair for China lies some 1100 m from where the satellites see the store.
      rowsOf(Address, {
        ...{ uuid: 'd', account_id: 2, main_address: 1, address: 'Dam 1 <b>', lat: '1', lon: '2' },
        ...{ cn_lat: '39.92274', cn_lon: '116.41662' },
      }),
    ],
  });
};
const near = (lat: number, lon: number) => ({ lat: expect.closeTo(lat, 4), lon: expect.closeTo(lon, 4) });

test('each store stands where the satellites see it; a tap tells its address and leads there', async () => {
  const screen = await open([1, 2, 3]);
  const { center, zoom, showsAll, markers } = screen.page.view();
  expect(markers).toMatchObject([
    { text: 'Kleur', lat: 39.9, lon: 116.4 },
    { text: 'Kwast', ...near(39.915, 116.404) },
  ]);
  expect({ center, zoom, showsAll }).toEqual({ center: { lat: 39.9, lon: 116.4 }, zoom: 10, showsAll: true });
  screen.element.querySelector<HTMLElement>('[title=Kwast]')!.click();
  await screen.settle();
  expect(screen.page.view()).toMatchObject({ center: near(39.915, 116.404), zoom: 12, showsAll: false });
  expect(screen.overlay().text).toBe('Kwast Dam 1 <b>');
  await screen.overlay().press('Navigate');
  await screen.settle();
  expect(screen.links).toEqual([expect.stringMatching(/39\.91\d+,116\.40\d+$/)]);
});

test('a store is in sight while the device looks for its place, and with the user then, though he is far away', async () => {
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockReturnValue(390);
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(700);
  onTestFinished(() => void vi.restoreAllMocks());
  const found = Promise.withResolvers<{ latitude: number; longitude: number }>();
  const screen = await open([1], found.promise);
  const inSight = () => {
    const pins = [...screen.element.querySelectorAll<HTMLElement>('.pin')].map(pin => pin.style.transform);
    return pins.map(text => /\((\d+)px, (\d+)px/.exec(text)).filter(at => at && +at[1] < 390 && +at[2] < 700);
  };
  expect(inSight()).toHaveLength(1);
  expect(screen.page.view().zoom).toBe(10);
  found.resolve({ latitude: 39.2, longitude: 117.3 });
  await screen.settle();
  expect(inSight()).toHaveLength(2);
});

test('without any place the map shows the whole country', async () => {
  expect((await open([])).page.view()).toMatchObject({ center: { lat: 33, lon: 100 }, zoom: 4, markers: [] });
});

test('without a network the map says so and tries again each half minute', async () => {
  vi.useFakeTimers({ toFake: ['setInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const screen = await open([1]);
  const answer = async (event: 'error' | 'load') => {
    const tiles = [...screen.element.querySelectorAll('img.leaflet-tile')];
    tiles.forEach(tile => tile.dispatchEvent(new Event(event)));
    await screen.settle();
    return tiles;
  };
  const [first] = await answer('error');
  expect(screen.text('app-map')).toContain('No connection');
  vi.advanceTimersByTime(30_000);
  const [second] = await answer('load');
  expect(second).not.toBe(first);
  expect(screen.text('app-map')).not.toContain('No connection');
});
