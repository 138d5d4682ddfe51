/*
 * Holds the product clusters that a store should have, by sales region and in two regions also by
 * tier, with the picture file of each cluster. The names tie the tables together and must be spelt
 * alike in both, because clustersOf returns names and a picture is found by name.
 */
import { AccountLocalSegmentationThree as Tier, RegionOfSales as Region } from '../../data/entities/accounts';

/** Files of the folder "cluster-images" of the assets. */
export const clusterImages: Readonly<Record<string, string>> = {
  'Premium Interior': '1.Premium Interior.jpg',
  'Premium Exterior': '2.Premium Exterior.jpg',
  'Everyday Interior': '3.Everyday Interior.jpg',
  'Everyday Exterior': '4.Everyday Exterior.jpg',
  'Economy Emulsion': '5.Economy Emulsion.jpg',
  Waterproofing: '6.Waterproofing.jpg',
  'Wall Putty': '7.Wall Putty.jpg',
  'Wall Primer': '8.Wall Primer.jpg',
  'Wood Enamel': '9.Wood Enamel.jpg',
  'Metal Protection': '10.Metal Protection.jpg',
  'Wood Care': '11.Wood Care.jpg',
  'Ceiling Paint': '12.Ceiling Paint.jpg',
  'Decorative Finish': '13.Decorative Finish.jpg',
  'Floor Coating': '14.Floor Coating.jpg',
  'Colour Tools': '15.Colour Tools.jpg',
};

/** The clusters that a store of the region should have; in some regions its tier decides. */
interface RegionClusters {
  /**
   * The list for every store of the region or, where topTiers is set, for the stores of the
   * remaining tiers. Stored clusters are shown in this order.
   */
  names: string[];
  /**
   * Belongs together with topNames: with tiers alone, the stores of those tiers would get an empty
   * list.
   */
  topTiers?: number[];
  topNames?: string[];
}

/**
 * Tamil Nadu spreads this into a new array to add one tier. Pushing to it instead would change
 * Karnataka and Kerala too, which uses the array itself.
 */
const TOP_TIERS = [Tier.B1, Tier.GOLD, Tier.PLATINUM];

// prettier-ignore
export const regionClusters: Readonly<Record<number, RegionClusters>> = {
  [Region.DELHI_AND_RAJASTHAN]: { names: ['Premium Interior', 'Premium Exterior', 'Wall Putty', 'Wood Enamel', 'Waterproofing'] },
  [Region.GUJARAT_AND_APT]: { names: ['Premium Exterior', 'Everyday Interior', 'Waterproofing', 'Wall Primer', 'Metal Protection'] },
  [Region.KOLKATA_AND_NENB]: { names: ['Everyday Interior', 'Everyday Exterior', 'Waterproofing', 'Wall Putty', 'Wood Care'] },
  [Region.MAHARASHTRA_AND_GOA]: { names: ['Premium Interior', 'Premium Exterior', 'Waterproofing', 'Decorative Finish', 'Floor Coating'] },
  [Region.MPCGO]: { names: ['Everyday Interior', 'Economy Emulsion', 'Wall Putty', 'Wall Primer', 'Wood Enamel'] },
  [Region.ROBBJ]: { names: ['Economy Emulsion', 'Everyday Exterior', 'Wall Putty', 'Ceiling Paint', 'Metal Protection'] },
  [Region.UP_UNITED]: { names: ['Everyday Interior', 'Everyday Exterior', 'Economy Emulsion', 'Wall Putty', 'Wood Enamel'] },
  [Region.UPPER_NORTH]: { names: ['Premium Interior', 'Everyday Exterior', 'Wood Enamel', 'Wood Care', 'Wall Primer'] },
  [Region.KARNATAKA_AND_KERALA]: {
    topTiers: TOP_TIERS,
    topNames: ['Premium Interior', 'Premium Exterior', 'Decorative Finish', 'Waterproofing', 'Colour Tools'],
    names: ['Everyday Interior', 'Everyday Exterior', 'Economy Emulsion', 'Waterproofing', 'Wall Primer'],
  },
  [Region.TAMIL_NADU]: {
    topTiers: [...TOP_TIERS, Tier.KOVAR_POINT],
    topNames: ['Premium Interior', 'Premium Exterior', 'Waterproofing', 'Floor Coating', 'Colour Tools'],
    names: ['Everyday Interior', 'Economy Emulsion', 'Wall Putty', 'Ceiling Paint', 'Metal Protection'],
  },
};

/**
 * A region without an entry gives an empty list. The same tier can lead to different lists:
 * KOVAR_POINT gets topNames in Tamil Nadu but names in Karnataka and Kerala. The result is the
 * table's own array, not a copy, so a caller that sorts or changes it would change the table for
 * everyone.
 */
export function clustersOf(region: number | null, tier: number | null): string[] {
  const { names = [], topTiers = [], topNames = [] } = regionClusters[region ?? 0] ?? {};
  return topTiers.includes(tier ?? 0) ? topNames : names;
}
