/**
 * Vocabulary of a demo paint range: product lines with prices and can sizes, colour names and the
 * names of product clusters, all plain constants without functions. A line places itself in a
 * group tree of exactly two levels, and its segment code leads to a second vocabulary in
 * std-lists.ts. Price and sizes belong together: a 5 litre can of Kovar Clean Matt comes to 5 ×
 * 9.8 = 49 euro. A size of 0 makes that product zero, so for the tools the price has to be taken
 * as it stands, 12.5 for the roller set. Cluster names are not group names, even where they look
 * alike: 'Wood Care' and 'Wood care' differ in case.
 */
export interface ProductLine {
  /**
   * Begins in each line below with a brand that is also an item of SelectionPrimaryVhBrands in
   * std-lists.ts. The can size is left out of it, because one line stands for all its sizes.
   */
  name: string;
  /**
   * Properties such as water-borne, two-component or free of solvents stand only in this text; no
   * other field carries them.
   */
  description: string;
  /** Path in the group tree, which is also its path in the filter tree. */
  group: [string, string];
  /**
   * One of the twelve codes of SelectionOpportunitySegment in std-lists.ts, where the position
   * gives the id: 'WMC' is third in a list that starts at 410007, so it has id 410009. The type is
   * a plain string, so a misspelt code compiles and then matches nothing in that list. It cannot
   * be derived from the group: 'WMC' spans primer, enamel and metal paint, and 'ECN' occurs both
   * inside and on facades.
   */
  segment: string;
  /** Euro a litre, or a piece. */
  price: number;
  /** Litres of each can; 0 for what is sold by the piece. */
  sizes: number[];
  /**
   * Set by hand for each line, as neither group nor segment decides it: Brisco Deck Oil and Kovar
   * Wood Stain share both, yet only the stain has true.
   */
  tinted: boolean;
}

/**
 * Litres, smallest can first. Four lines refer to this one array rather than to copies, so sorting
 * or changing it in place through one product would change the others too. Lines without the 1
 * litre can write out their own [5, 15].
 */
const wall = [1, 5, 15];
/**
 * Also one array shared by its lines, five of them. The sizes are fractions, so code that handles
 * them must not assume whole litres, and a can price may need rounding: 0.75 × 21.5 gives 16.125
 * euro for the small can of Kovar Wood Gloss.
 */
const wood = [0.75, 2.5];

// prettier-ignore
export const productLines: ProductLine[] = [
  { name: 'Kovar Clean Matt', description: 'Washable matt wall paint for living rooms.', group: ['Interior walls', 'Matt emulsion'], segment: 'PIP', price: 9.8, sizes: wall, tinted: true },
  { name: 'Kovar Silk Touch', description: 'Silk-gloss wall paint that hides fine cracks.', group: ['Interior walls', 'Silk emulsion'], segment: 'PIP', price: 11.4, sizes: wall, tinted: true },
  { name: 'Kovar Pure Air', description: 'Wall paint without solvents for bedrooms and schools.', group: ['Interior walls', 'Matt emulsion'], segment: 'PIP', price: 13.2, sizes: wall, tinted: true },
  { name: 'Brisco Home', description: 'Everyday interior emulsion.', group: ['Interior walls', 'Matt emulsion'], segment: 'MIP', price: 5.6, sizes: [5, 15], tinted: true },
  { name: 'Brisco Home Satin', description: 'Everyday interior emulsion with a soft sheen.', group: ['Interior walls', 'Silk emulsion'], segment: 'MIP', price: 6.3, sizes: [5, 15], tinted: true },
  { name: 'Tarvik Basic Interior', description: 'Economy emulsion for rented housing.', group: ['Interior walls', 'Matt emulsion'], segment: 'ECN', price: 2.9, sizes: [5, 18], tinted: false },
  { name: 'Tarvik Ceiling White', description: 'Non-drip ceiling paint.', group: ['Interior walls', 'Ceiling paint'], segment: 'ECN', price: 3.4, sizes: [5, 18], tinted: false },
  { name: 'Kovar Weather Guard', description: 'Elastic facade paint that bridges hairline cracks.', group: ['Facades', 'Facade paint'], segment: 'PEP', price: 14.1, sizes: wall, tinted: true },
  { name: 'Kovar Sun Reflect', description: 'Facade paint that keeps walls cooler.', group: ['Facades', 'Facade paint'], segment: 'PEP', price: 15.6, sizes: [5, 15], tinted: true },
  { name: 'Brisco Facade', description: 'Facade paint for new plaster.', group: ['Facades', 'Facade paint'], segment: 'MEP', price: 7.9, sizes: [5, 15], tinted: true },
  { name: 'Tarvik Masonry', description: 'Economy paint for outside walls.', group: ['Facades', 'Facade paint'], segment: 'ECN', price: 4.1, sizes: [5, 18], tinted: true },
  { name: 'Kovar Dry Wall Seal', description: 'Two-component waterproofing for bathrooms and roofs.', group: ['Facades', 'Waterproofing'], segment: 'WTP', price: 12.7, sizes: [5, 18], tinted: false },
  { name: 'Brisco Roof Shield', description: 'Liquid membrane for flat roofs and terraces.', group: ['Facades', 'Waterproofing'], segment: 'WTP', price: 10.2, sizes: [5, 18], tinted: false },
  { name: 'Kovar Wall Primer', description: 'Alkali-resistant primer for inside and outside.', group: ['Preparation', 'Primer'], segment: 'WMC', price: 7.2, sizes: [5, 18], tinted: false },
  { name: 'Brisco Stain Block', description: 'Seals water and nicotine stains.', group: ['Preparation', 'Primer'], segment: 'WMC', price: 11.9, sizes: [1, 5], tinted: false },
  { name: 'Kovar Fine Putty', description: 'Ready-mixed skim coat.', group: ['Preparation', 'Putty'], segment: 'PTY', price: 1.8, sizes: [5, 25], tinted: false },
  { name: 'Tarvik Wall Putty', description: 'Cement putty powder for outside walls.', group: ['Preparation', 'Putty'], segment: 'PTY', price: 0.6, sizes: [25, 40], tinted: false },
  { name: 'Kovar Wood Gloss', description: 'High-gloss enamel for doors and frames.', group: ['Wood and metal', 'Enamel'], segment: 'WMC', price: 21.5, sizes: wood, tinted: true },
  { name: 'Kovar Wood Satin', description: 'Satin enamel, water-borne.', group: ['Wood and metal', 'Enamel'], segment: 'WMC', price: 22.8, sizes: wood, tinted: true },
  { name: 'Brisco Metal Guard', description: 'Anti-corrosion paint, straight on rust.', group: ['Wood and metal', 'Metal paint'], segment: 'WMC', price: 18.4, sizes: wood, tinted: true },
  { name: 'Brisco Deck Oil', description: 'Penetrating oil for terraces.', group: ['Wood and metal', 'Wood care'], segment: 'OPD', price: 16.2, sizes: wood, tinted: false },
  { name: 'Kovar Wood Stain', description: 'Transparent stain for outside woodwork.', group: ['Wood and metal', 'Wood care'], segment: 'OPD', price: 19.3, sizes: wood, tinted: true },
  { name: 'Varnhold Floor Epoxy', description: 'Two-component floor coating for workshops.', group: ['Professional', 'Floor coating'], segment: 'PCO', price: 17.9, sizes: [5, 20], tinted: true },
  { name: 'Varnhold Steel Primer', description: 'Zinc-rich primer for steel structures.', group: ['Professional', 'Steel coating'], segment: 'PCO', price: 20.6, sizes: [5, 20], tinted: false },
  { name: 'Kovar Marble Effect', description: 'Decorative finish for feature walls.', group: ['Interior walls', 'Decorative finish'], segment: 'DST', price: 28.5, sizes: [1, 5], tinted: true },
  { name: 'Kovar Roller Set', description: 'Roller, tray and two spare sleeves.', group: ['Tools', 'Rollers and brushes'], segment: 'OTH', price: 12.5, sizes: [0], tinted: false },
  { name: 'Brisco Brush 50 mm', description: 'Brush for water-borne enamel.', group: ['Tools', 'Rollers and brushes'], segment: 'OTH', price: 6.9, sizes: [0], tinted: false },
  { name: 'Kovar Colour Fan', description: 'All 1,200 colours in one fan.', group: ['Tools', 'Colour tools'], segment: 'OTH', price: 24, sizes: [0], tinted: false },
];

// prettier-ignore
export const colours = [
  'Pure White', 'Rice Paper', 'Coconut Milk', 'Ivory Silk', 'Sea Salt', 'Morning Mist', 'Pearl Grey', 'River Stone',
  'Slate', 'Charcoal', 'Lotus Pink', 'Old Rose', 'Brick Lane', 'Terracotta', 'Chili Red', 'Bordeaux', 'Mango',
  'Honey', 'Saffron', 'Mustard Field', 'Lemongrass', 'Young Bamboo', 'Sage', 'Rice Terrace', 'Bottle Green',
  'Monsoon Forest', 'Turquoise Bay', 'Lagoon', 'Sky Over Sea', 'Delft Blue', 'Night Market', 'Indigo', 'Lavender',
  'Aubergine', 'Cinnamon', 'Coffee Bean', 'Teak', 'Driftwood', 'Sandbank', 'Clay Pot',
];

/** The stores of the availability check are asked for five of these. */
// prettier-ignore
export const productClusters = [
  'Premium Interior', 'Premium Exterior', 'Everyday Interior', 'Everyday Exterior', 'Economy Emulsion',
  'Waterproofing', 'Wall Putty', 'Wall Primer', 'Wood Enamel', 'Metal Protection', 'Wood Care', 'Ceiling Paint',
  'Decorative Finish', 'Floor Coating', 'Colour Tools',
];
