/*
 * Checks the cluster tables against the demo data and the picture files, then the choice of list
 * by region and tier, and last the clusters that a stored account gets. Only the last test needs a
 * database.
 */
import { existsSync } from 'node:fs';
import { productClusters } from '../../../backend/demo/words/products';
import { environment } from '../../core/environment';
import { AccountLocalSegmentationThree as Tier, RegionOfSales as Region } from '../../data/entities/accounts';
import { anAccount } from '../../testing/builders';
import { createEngine } from '../../testing/engine';
import { AccountService } from '../accounts/account.service';
import { AccountProductClusterService } from './account-product-cluster.service';
import { clusterImages, clustersOf, regionClusters } from './product-cluster-data';
import { ProductClusterService } from './product-cluster.service';

test('every region asks for five known clusters, and every cluster has its picture', () => {
  const lists = Object.values(regionClusters).flatMap(({ names, topNames }) =>
    topNames ? [names, topNames] : [names],
  );
  // Ten regions, two of them with a second list, make twelve. Counting a set lets a name repeated
  // within a list fail as well.
  expect(lists.map(names => new Set(names).size)).toEqual(Array(12).fill(5));
  expect(new Set(lists.flat())).toEqual(new Set(productClusters));
  // Arrays are compared in order, so the pictures must be listed in the same order as the demo
  // clusters; the sets above ignore order.
  expect(Object.keys(clusterImages)).toEqual(productClusters);
  // The path is relative to the working directory, so the tests must run from the project's root.
  const missing = Object.values(clusterImages).filter(file => !existsSync(`src/assets/cluster-images/${file}`));
  expect(missing).toEqual([]);
});

test.each([
  [Region.KARNATAKA_AND_KERALA, Tier.GOLD, 'topNames'],
  [Region.KARNATAKA_AND_KERALA, Tier.KOVAR_POINT, 'names'],
  [Region.TAMIL_NADU, Tier.KOVAR_POINT, 'topNames'],
  [Region.TAMIL_NADU, Tier.POS1, 'names'],
  [Region.UPPER_NORTH, Tier.GOLD, 'names'],
] as const)('region %d, tier %d: %s', (region, tier, list) => {
  // Compares identity, so a copy of the right list would fail.
  expect(clustersOf(region, tier)).toBe(regionClusters[region][list]);
});

test('a store gets the stored clusters of its region in their order', async () => {
  environment.apploggw.enabled = false;
  const { get, openDatabase } = await createEngine();
  await openDatabase('ann');
  const names = regionClusters[Region.UPPER_NORTH].names;
  // Leaves out the region's first cluster, adds one that the region does not ask for and reverses
  // the rest, so the order expected below cannot come from the ids.
  const stored = [...names.slice(1), 'Colour Tools'].reverse();
  await get(ProductClusterService).upsertLocalP(stored.map((name, at) => ({ id: at + 1, name, code: '', active: 1 })));
  await get(AccountService).upsertLocalP([
    anAccount({ id: 1, region_of_sales_id: Region.UPPER_NORTH }),
    anAccount({ id: 2, region_of_sales_id: null }),
  ]);
  const clusters = (accountId: number) => get(AccountProductClusterService).getAccountProductClusters(accountId);
  expect((await clusters(1)).map(({ name }) => name)).toEqual(names.slice(1));
  // Account 2 has no region and account 3 is not stored; both give an empty list, not an error.
  expect(await clusters(2)).toEqual([]);
  expect(await clusters(3)).toEqual([]);
});
