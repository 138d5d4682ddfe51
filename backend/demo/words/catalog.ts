export interface CatalogPart {
  name: string;
  base: string;
  inside: boolean;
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
];

export interface CatalogSystem {
  code: string;
  name: string;
  topCoat: string;
  bases: string[];
  gloss: string;
  thinner: string;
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
  { code: 'C10', name: 'Ceilings, non-drip', topCoat: 'Tarvik Ceiling White', bases: ['Ceilings'], gloss: 'Matt', thinner: 'Water', warranty: 4 },
  { code: 'S10', name: 'Steel, zinc primer and enamel', topCoat: 'Brisco Metal Guard', bases: ['Steel'], gloss: 'High gloss', thinner: 'Solvent', warranty: 8 },
  { code: 'S20', name: 'Steel, single-layer maintenance', topCoat: 'Brisco Metal Guard', bases: ['Steel'], gloss: 'Satin', thinner: 'Water', warranty: 4 },
];

// prettier-ignore
export const preTreatments: [code: string, name: string, text: string][] = [
  ['P1', 'Clean', 'Clean with a degreasing detergent and rinse with clear water.'],
  ['P2', 'Sand', 'Sand until matt with grain 180 and remove the dust.'],
  ['P3', 'Remove loose paint', 'Remove flaking layers down to a firm edge and level the edges.'],
  ['P4', 'Repair wood rot', 'Cut out affected wood and fill with a two-component repair paste.'],
  ['P5', 'Prime bare spots', 'Prime bare spots twice before the first full coat.'],
  ['P6', 'Remove rust', 'Brush rust to grade St 3 and prime within four hours.'],
];

// prettier-ignore
export const sectionGroups: { code: string; name: string; sections: [name: string, text: string][] }[] = [
  { code: 'GE', name: 'General', sections: [
    ['Scope of the work', 'The work comprises all surfaces named in this specification, including scaffolding and protection.'],
    ['Weather conditions', 'Paint only between 8 and 25 °C and below 85 % relative humidity.'],
    ['Colours', 'Colours follow the colour plan of the client; a sample of one square metre is approved first.'],
  ] },
  { code: 'SA', name: 'Safety and environment', sections: [
    ['Working at height', 'Use scaffolding from a height of 2.5 metres.'],
    ['Waste', 'Collect paint waste separately and hand it to a licensed collector.'],
  ] },
  { code: 'QU', name: 'Quality', sections: [
    ['Layer thickness', 'The thickness of the wet layer is measured on every facade and recorded.'],
    ['Inspection', 'The adviser inspects after preparation and before completion.'],
  ] },
  { code: 'RM', name: 'Surface comments', sections: [
    ['Replace sealant', 'Replace hardened sealant before painting.'],
    ['Open joints', 'Open and fill joints wider than 2 mm.'],
    ['Check moisture', 'Measure moisture first; not above 18 %.'],
  ] },
];

// prettier-ignore
export const defects: [classification: string, text: string][] = [
  ['Minor', 'Dirt and algae'], ['Minor', 'Loss of gloss'], ['Minor', 'Chalking'], ['Major', 'Cracks in the paint layer'],
  ['Major', 'Flaking'], ['Major', 'Blisters'], ['Serious', 'Affected substrate'], ['Serious', 'Open joints'],
];
