import { environment } from '../core/environment';
import { Pricelist } from '../data/entities/orders';
import { createEngine } from '../testing/engine';
import { ValidityModelService } from './validity-model.service';

class PricelistService extends ValidityModelService<Pricelist> {
  modelType = Pricelist;
  tableAlias = 'pricelist';
  modelApiPath = 'pricelists';
}

const [YESTERDAY, TODAY, TOMORROW] = ['2024-03-04', '2024-03-05', '2024-03-06'];

test('every read answers the rows that are valid today; counts do not', async () => {
  environment.apploggw.enabled = false;
  vi.useFakeTimers({ now: Date.parse(`${TODAY}T12:00:00Z`), toFake: ['Date'] });
  const { openDatabase, run } = await createEngine();
  const source = await openDatabase('ann');
  const service = run(() => new PricelistService());
  const periods: Record<string, [string | null, string | null]> = {
    always: [null, null],
    ended: [null, YESTERDAY],
    'not begun': [TOMORROW, null],
    'last day': [null, TODAY],
    'today only': [TODAY, TODAY],
    deleted: [TODAY, null],
  };
  const rows = Object.entries(periods).map(([uuid, [valid_from, valid_to]], index) => ({
    uuid,
    id: index + 1,
    name: uuid,
    status_id: 1,
    country_id: 1,
    type_id: 1,
    currency_id: 1,
    valid_from,
    valid_to,
    deleted_at: uuid === 'deleted' ? `${TODAY} 00:00:00` : null,
  }));
  await service.upsertLocalP(rows);

  const uuids = (list: { uuid: string }[]) => list.map(({ uuid }) => uuid);
  expect(uuids(await service.findLocalP())).toEqual(['always', 'last day', 'today only']);
  expect(await service.findOneLocalP({ id: 2 })).toBeNull();
  expect(await service.findOneLocalP({ id: 4 })).toMatchObject({ uuid: 'last day' });

  const query = {
    condition: 'OR' as const,
    rules: [1, 2, 3].map(value => ({ property: 'id', operator: '=' as const, value })),
  };
  const before = structuredClone(query);
  expect(uuids(await service.findLocalWhereP(query))).toEqual(['always']);
  expect(query).toEqual(before);
  expect(await service.countWhereP(query)).toBe(3);

  const byHand = await source.query(
    `SELECT uuid FROM pricelists pricelist WHERE ${service.getValidityQuery()} AND deleted_at IS NULL`,
  );
  expect(uuids(byHand)).toEqual(['always', 'last day', 'today only']);
  vi.useRealTimers();
});
