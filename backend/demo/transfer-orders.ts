/*
 * Fills the world with 45 transfer orders of one to four items, stored as one row per item with
 * the order's data repeated. Products must be in the world first, as each item copies the external
 * id and name of one.
 */
import { HOUR, stamp, type World } from './world.ts';

const [UNPROCESSED, PROCESSED] = [10020001, 10020002];

const storageTypes = [
  ['001', 'High rack'],
  ['002', 'Shelf'],
  ['916', 'Goods issue'],
  ['902', 'Goods receipt'],
] as const;

export function addTransferOrders(world: World): void {
  const random = world.random('transfer orders');
  const products = world.rows('products');
  const bin = () => `${random.pick([...'ABCDEF'])}-${random.digits(2)}-${random.digits(2)}`;
  for (let order = 0; order < 45; order++) {
    // Repetition serves as weight: three of the five entries are the same warehouse.
    const warehouse = random.pick(['MHP', 'MHP', 'MHP', 'HAN', 'DNA']);
    // The first order gets "0004500100", and each further one counts up by one.
    const Tanum = String(4_500_100 + order).padStart(10, '0');
    const processed = random.chance(0.4);
    // Creation lies at least two hours back, so processing one hour later is still in the past.
    const created = world.now.getTime() - random.int(2, processed ? 300 : 60) * HOUR;
    const [from, to] = random.sample(storageTypes, 2);
    const count = random.int(1, 4);
    for (let item = 1; item <= count; item++) {
      const product = random.pick(products);
      // Quantities are multiples of four, from "4.000" to "160.000". Items differ in product, bins
      // and quantity but share the order's status, times and storage types.
      world.add('sap-transfer-orders', {
        status_id: processed ? PROCESSED : UNPROCESSED,
        processed_at: processed ? stamp(created + HOUR) : null,
        Lgnum: warehouse,
        Nlenr: random.digits(10),
        Tanum,
        Tapos: String(item).padStart(4, '0'),
        Nlpla: bin(),
        Nltyp: to![0],
        Nltypt: to![1],
        Vlpla: bin(),
        Vltyp: from![0],
        Vltypt: from![1],
        Sobkz: '',
        Zeugn: '',
        Matnr: product['external_id'],
        Maktx: product['name'],
        Charg: random.chance(0.7) ? random.digits(8) : '',
        Nsola: `${random.int(1, 40) * 4}.000`,
        Altme: 'CAN',
        Letyp: 'E1',
        Letyt: 'Euro pallet',
        Lenum: random.digits(10),
        Betyp: 'L',
        Lgbzo: 'Z1',
        Lgtor: `T${random.int(1, 8)}`,
        Lnumt: warehouse,
        created_at: stamp(created),
        updated_at: stamp(processed ? created + HOUR : created),
      });
    }
  }
}
