type Range = readonly [first: number, last?: number];

/**
 * The product categories below each owner (892…) and the sub-categories below each category (893…). The standard lists
 * themselves do not tell what belongs together.
 */
export const OpportunityIbpCascade: Readonly<Record<number, readonly Range[]>> = {
  8920001: [[8930001, 8930009]],
  8920002: [[8930010, 8930015]],
  8920003: [[8930016, 8930022]],
  8920004: [[8930017, 8930019], [8930023]],
  8930001: [[8940001, 8940008]],
  8930002: [[8940009, 8940014]],
  8930003: [[8940015, 8940022]],
  8930004: [[8940023, 8940026]],
  8930005: [[8940027, 8940035]],
  8930006: [[8940036, 8940040]],
  8930007: [[8940041, 8940043]],
  8930008: [[8940044]],
  8930009: [[8940045]],
  8930010: [[8940046, 8940048]],
  8930011: [[8940049, 8940051]],
  8930012: [[8940052, 8940056]],
  8930013: [[8940057, 8940059]],
  8930014: [[8940060, 8940062]],
  8930015: [[8940063]],
  8930016: [[8940064, 8940066]],
  8930017: [[8940067, 8940072], [8940101, 8940104], [8940111]],
  8930018: [
    [8940073, 8940077],
    [8940105, 8940111],
  ],
  8930019: [[8940078, 8940084], [8940089], [8940094, 8940100]],
  8930020: [[8940085, 8940089], [8940111]],
  8930021: [[8940090, 8940091], [8940111]],
  8930022: [[8940044], [8940092, 8940093]],
  8930023: [[8940112]],
};

const expand = ([first, last = first]: Range) =>
  Array.from({ length: last - first + 1 }, (_, index) => String(first + index));

/** Uuids of the items that may be chosen below one; undefined, for an item unknown here, allows all. */
export const allowedBelow = (id: number | null): string[] | undefined =>
  OpportunityIbpCascade[id ?? 0]?.flatMap(expand);
