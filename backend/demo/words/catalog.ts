/**
 * Holds the fixed texts for painting specifications: building parts, painting systems,
 * pre-treatments, text sections and defects. There is no logic here, only data that other code can
 * combine. What ties the lists together is the name of the substrate: a part has one base, a
 * system lists the bases it suits, and a pre-treatment may be limited to some. These names are
 * plain strings matched by their exact text, so renaming one means changing it in the parts, the
 * systems and the four base lists alike.
 */
export interface CatalogPart {
  /**
   * Unique among the parts, but not to be mixed up with a base: 'Ceilings' is both a part and a
   * base, and the part 'Wet rooms' has the base 'Ceilings' too.
   */
  name: string;
  /**
   * Has to equal an entry in the bases of some system. 'Lift fronts' has 'Steel', which finds S10,
   * S20 and S30. A misspelt base still compiles, because the type is string, but it finds no
   * system.
   */
  base: string;
  /**
   * Can't be derived from the base: 'Concrete' occurs outside for balconies and inside for the
   * walls of a parking garage, and 'Steel' occurs on both sides as well.
   */
  inside: boolean;
  /**
   * Holds one to three labels and is never empty in this list. A label is unique only within its
   * part: 'Front facade' belongs to both kinds of window frames, so it takes part and surface
   * together to point at one place.
   */
  surfaces: string[];
}

// prettier-ignore
export const buildingParts: CatalogPart[] = [
  { name: 'Window frames, hardwood', base: 'Window frames and doors', inside: false, surfaces: ['Front facade', 'Rear facade'] },
  { name: 'Window frames, softwood', base: 'Window frames and doors', inside: false, surfaces: ['Front facade', 'Rear facade', 'Dormers'] },
  { name: 'Front doors', base: 'Window frames and doors', inside: false, surfaces: ['Entrance doors', 'Storage doors'] },
  { name: 'Eaves and bargeboards', base: 'Woodwork and panelling', inside: false, surfaces: ['Gutters', 'Bargeboards'] },
  { name: 'Facade panels', base: 'Woodwork and panelling', inside: false, surfaces: ['Panels under windows', 'Gallery panels'] },
  { name: 'Rendered facades', base: 'Masonry and plaster', inside: false, surfaces: ['Street side', 'Garden side'] },
  { name: 'Concrete balconies', base: 'Concrete', inside: false, surfaces: ['Balcony undersides', 'Balcony fronts'] },
  { name: 'Railings and fences', base: 'Steel', inside: false, surfaces: ['Balcony railings', 'Stair railings'] },
  { name: 'Walls of stairwells', base: 'Masonry and plaster', inside: true, surfaces: ['Ground floor', 'Upper floors'] },
  { name: 'Ceilings', base: 'Ceilings', inside: true, surfaces: ['Stairwell ceilings', 'Hall ceilings'] },
  { name: 'Inside doors', base: 'Window frames and doors', inside: true, surfaces: ['Apartment doors', 'Meter cupboards'] },
  { name: 'Lift fronts', base: 'Steel', inside: true, surfaces: ['Lift doors'] },
  { name: 'Sliding doors to balconies', base: 'Window frames and doors', inside: false, surfaces: ['Sliding doors', 'Sills'] },
  { name: 'Dormers', base: 'Woodwork and panelling', inside: false, surfaces: ['Dormer fronts', 'Dormer cheeks'] },
  { name: 'Gallery floors', base: 'Concrete', inside: false, surfaces: ['Walking surface', 'Edges'] },
  { name: 'Steel lintels', base: 'Steel', inside: false, surfaces: ['Lintels street side', 'Lintels garden side'] },
  { name: 'Plinths', base: 'Masonry and plaster', inside: false, surfaces: ['Plinth all round'] },
  { name: 'Parking garage walls', base: 'Concrete', inside: true, surfaces: ['Walls', 'Columns'] },
  { name: 'Stair handrails', base: 'Woodwork and panelling', inside: true, surfaces: ['Handrails'] },
  { name: 'Wet rooms', base: 'Ceilings', inside: true, surfaces: ['Bathroom ceilings', 'Laundry ceilings'] },
];

/**
 * Each base used by the parts is covered by several systems. Steel has the fewest with three, and
 * ceilings and concrete have four each. Check that count before removing a system, since a base
 * without any leaves its parts with no match.
 */
export interface CatalogSystem {
  /**
   * Unique, while the order of the list doesn't follow it: S30 stands before S10. The letter
   * doesn't settle the base either, as M10 also suits concrete and M30 also suits ceilings; read
   * bases for that.
   */
  code: string;
  /**
   * Repeats in words part of what gloss and thinner hold, as in W40 with high gloss and water.
   * Nothing links them, so a change to one has to be made in the other by hand.
   */
  name: string;
  /**
   * Not a key: W10 and W40 share a top coat, and so do W20 and W50, and S10 and S20. Use code to
   * tell systems apart.
   */
  topCoat: string;
  /**
   * One or two base names in no fixed order: W10 starts with window frames and W30 with woodwork.
   * Test whether a base is in the list rather than looking at its first entry.
   */
  bases: string[];
  /**
   * Takes one of three spellings in this list: 'High gloss', 'Satin' or 'Matt'. The type would
   * accept a fourth without complaint.
   */
  gloss: string;
  /**
   * Either 'Water' or 'Solvent'. It belongs to the system and not to the top coat: W10 and W40
   * have the same top coat but differ here.
   */
  thinner: string;
  /**
   * Whole numbers from 2 for W60 to 12 for S30. The field carries no unit, so a new entry must use
   * the same one as the rest.
   */
  warranty: number;
}

// prettier-ignore
export const paintingSystems: CatalogSystem[] = [
  { code: 'W10', name: 'Wood, high gloss, solvent-borne', topCoat: 'Kovar Wood Gloss', bases: ['Window frames and doors', 'Woodwork and panelling'], gloss: 'High gloss', thinner: 'Solvent', warranty: 6 },
  { code: 'W20', name: 'Wood, satin, water-borne', topCoat: 'Kovar Wood Satin', bases: ['Window frames and doors', 'Woodwork and panelling'], gloss: 'Satin', thinner: 'Water', warranty: 5 },
  { code: 'W30', name: 'Wood, transparent stain', topCoat: 'Kovar Wood Stain', bases: ['Woodwork and panelling', 'Window frames and doors'], gloss: 'Satin', thinner: 'Water', warranty: 3 },
  { code: 'M10', name: 'Masonry, elastic facade paint', topCoat: 'Kovar Weather Guard', bases: ['Masonry and plaster', 'Concrete'], gloss: 'Matt', thinner: 'Water', warranty: 8 },
  { code: 'M20', name: 'Masonry, standard facade paint', topCoat: 'Brisco Facade', bases: ['Masonry and plaster', 'Concrete'], gloss: 'Matt', thinner: 'Water', warranty: 5 },
  { code: 'M30', name: 'Interior walls, washable', topCoat: 'Kovar Clean Matt', bases: ['Masonry and plaster', 'Ceilings'], gloss: 'Matt', thinner: 'Water', warranty: 5 },
  { code: 'C10', name: 'Ceilings, non-drip', topCoat: 'Tarvik Ceiling White', bases: ['Ceilings'], gloss: 'Matt', thinner: 'Water', warranty: 4 },  { code: 'W40', name: 'Wood, high gloss, water-borne', topCoat: 'Kovar Wood Gloss', bases: ['Window frames and doors'], gloss: 'High gloss', thinner: 'Water', warranty: 4 },
  { code: 'W50', name: 'Wood, one-pot system for quick maintenance', topCoat: 'Kovar Wood Satin', bases: ['Window frames and doors', 'Woodwork and panelling'], gloss: 'Satin', thinner: 'Solvent', warranty: 3 },
  { code: 'W60', name: 'Wood, penetrating oil', topCoat: 'Brisco Deck Oil', bases: ['Woodwork and panelling'], gloss: 'Matt', thinner: 'Solvent', warranty: 2 },
  { code: 'M40', name: 'Masonry, heat-reflecting facade paint', topCoat: 'Kovar Sun Reflect', bases: ['Masonry and plaster'], gloss: 'Matt', thinner: 'Water', warranty: 7 },
  { code: 'M50', name: 'Masonry, silk interior emulsion', topCoat: 'Kovar Silk Touch', bases: ['Masonry and plaster'], gloss: 'Satin', thinner: 'Water', warranty: 5 },
  { code: 'M60', name: 'Masonry, solvent-free for schools and care', topCoat: 'Kovar Pure Air', bases: ['Masonry and plaster', 'Ceilings'], gloss: 'Matt', thinner: 'Water', warranty: 5 },
  { code: 'B10', name: 'Concrete, crack-bridging membrane', topCoat: 'Brisco Roof Shield', bases: ['Concrete'], gloss: 'Satin', thinner: 'Water', warranty: 10 },
  { code: 'B20', name: 'Concrete floors, two-component epoxy', topCoat: 'Varnhold Floor Epoxy', bases: ['Concrete'], gloss: 'High gloss', thinner: 'Solvent', warranty: 6 },
  { code: 'C20', name: 'Ceilings, stain-blocking', topCoat: 'Brisco Stain Block', bases: ['Ceilings'], gloss: 'Matt', thinner: 'Solvent', warranty: 5 },
  { code: 'S30', name: 'Steel, zinc-rich system for coast and industry', topCoat: 'Varnhold Steel Primer', bases: ['Steel'], gloss: 'Satin', thinner: 'Solvent', warranty: 12 },

  { code: 'S10', name: 'Steel, zinc primer and enamel', topCoat: 'Brisco Metal Guard', bases: ['Steel'], gloss: 'High gloss', thinner: 'Solvent', warranty: 8 },
  { code: 'S20', name: 'Steel, single-layer maintenance', topCoat: 'Brisco Metal Guard', bases: ['Steel'], gloss: 'Satin', thinner: 'Water', warranty: 4 },
];

/**
 * Limits P4, P7, P12 and P14. All four hold this same array, so changing it in place would change
 * each of them. The base lists must stand above preTreatments, which reads them while the module
 * loads; moved below it, they would throw a ReferenceError.
 */
const wood = ['Window frames and doors', 'Woodwork and panelling'];
/**
 * Limits P9 and P10. Ceilings are included, so a part such as 'Wet rooms' qualifies for plaster
 * repair although its base isn't masonry.
 */
const masonry = ['Masonry and plaster', 'Ceilings'];
/**
 * Limits P11 alone. Concrete is kept out of the masonry list, even though systems M10 and M20 suit
 * both, so P9 and P10 don't apply to it.
 */
const concrete = ['Concrete'];
/**
 * Limits P6 alone. Steel parts otherwise qualify for the entries without a fourth element, which
 * hold for any base: P1, P2, P3, P5, P8 and P13.
 */
const steel = ['Steel'];

/** For parts of any base, or of those named. */
// prettier-ignore
export const preTreatments: [code: string, name: string, text: string, bases?: string[]][] = [
  ['P1', 'Clean', 'Clean with a degreasing detergent and rinse with clear water.'],
  ['P2', 'Sand', 'Sand until matt with grain 180 and remove the dust.'],
  ['P3', 'Remove loose paint', 'Remove flaking layers down to a firm edge and level the edges.'],
  ['P4', 'Repair wood rot', 'Cut out affected wood and fill with a two-component repair paste.', wood],
  ['P5', 'Prime bare spots', 'Prime bare spots twice before the first full coat.'],
  ['P6', 'Remove rust', 'Brush rust to grade St 3 and prime within four hours.', steel],
  ['P7', 'Strip bare', 'Take all layers off down to the bare substrate, by hand or with hot air.', wood],
  ['P8', 'Treat algae', 'Apply a biocide, let it work for 24 hours, then rinse at low pressure.'],
  ['P9', 'Fix powdering substrate', 'Soak chalking or powdering masonry with fixing primer.', masonry],
  ['P10', 'Repair plaster', 'Cut out hollow plaster and repair in layers of at most 10 mm.', masonry],
  ['P11', 'Repair concrete', 'Free the reinforcement, remove rust, passivate and fill with repair mortar.', concrete],
  ['P12', 'Round off edges', 'Round off sharp edges to a radius of 3 mm, so that the paint covers them.', wood],
  ['P13', 'Seal joints', 'Cut out old sealant and replace it by a paintable one.'],
  ['P14', 'Mask fittings', 'Take off or mask hinges, locks and rubbers.', wood],
];

// prettier-ignore
export const sectionGroups: { code: string; name: string; sections: [name: string, text: string][] }[] = [
  { code: 'GE', name: 'General', sections: [
    ['Scope of the work', 'The work comprises all surfaces named in this specification, including scaffolding and protection.'],
    ['Weather conditions', 'Paint only between 8 and 25 °C and below 85 % relative humidity.'],
    ['Colours', 'Colours follow the colour plan of the client; a sample of one square metre is approved first.'],
    ['- Parties', 'The work is done under the direction of the owner; the adviser has no authority over the contractor.'],
    ['Order of the work', 'Facades are finished one by one, from the top down; scaffolding moves on only after inspection.'],
  ] },
  { code: 'SA', name: 'Safety and environment', sections: [
    ['Working at height', 'Use scaffolding from a height of 2.5 metres.'],
    ['Waste', 'Collect paint waste separately and hand it to a licensed collector.'],
    ['Residents', 'Residents get a letter two weeks before the work starts at their address.'],
    ['Old lead paint', 'Layers from before 1960 are tested for lead; sanding is then done with extraction only.'],
    ['Nests and bats', 'Work stops at occupied nests; the ecologist of the owner decides.'],
  ] },
  { code: 'QU', name: 'Quality', sections: [
    ['Layer thickness', 'The thickness of the wet layer is measured on every facade and recorded.'],
    ['Inspection', 'The adviser inspects after preparation and before completion.'],
  ] },
  { code: 'MA', name: 'Materials', sections: [
    ['Storage', 'Store materials dry and free of frost, in closed cans with readable labels.'],
    ['Thinning', 'Thin only as the data sheet says, and never two-component products.'],
    ['Batches', 'Use one batch for each facade; batch numbers are kept in the work log.'],
  ] },
  { code: 'OV', name: 'Oplevering', sections: [
    ['Opleveringskeuring', 'De keuring vindt plaats bij daglicht, op een afstand van één meter, samen met de opdrachtgever.'],
    ['Herstelpunten', 'Geconstateerde gebreken worden binnen tien werkdagen hersteld en opnieuw gekeurd.'],
    ['Onderhoudsadvies', 'Reinig het schilderwerk jaarlijks met een mild, pH-neutraal reinigingsmiddel.'],
  ] },
  { code: 'RM', name: 'Surface comments', sections: [
    ['Replace sealant', 'Replace hardened sealant before painting.'],
    ['Open joints', 'Open and fill joints wider than 2 mm.'],
    ['Check moisture', 'Measure moisture first; not above 18 %.'],
    ['Onbereikbaar vlak', 'Dit vlak was bij de opname niet bereikbaar en is vanaf de grond beoordeeld.'],
    ['Glazing beads', 'Replace loose or split glazing beads.'],
  ] },
];

// prettier-ignore
export const defects: [classification: string, text: string][] = [
  ['Minor', 'Dirt and algae'], ['Minor', 'Loss of gloss'], ['Minor', 'Chalking'], ['Major', 'Cracks in the paint layer'],
  ['Major', 'Flaking'], ['Major', 'Blisters'], ['Serious', 'Affected substrate'], ['Serious', 'Open joints'],
];
