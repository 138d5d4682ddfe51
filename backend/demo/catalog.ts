/*
 * Turns the word lists into linked tables of a building catalogue. Paints and filter options are
 * made once and shared, while sections, treatments, painting systems and building parts are made
 * again for each system set. The order counts: systems refer to sections, paints and options, and
 * each part is linked to the sections, treatments and systems of its own set. Helpers therefore
 * hand back rows, or maps by name, from which the next step takes its ids.
 */
import { itemId, itemIds } from './std-lists.ts';
import { countryId } from './words/countries.ts';
import { buildingParts, defects, paintingSystems, preTreatments, sectionGroups } from './words/catalog.ts';
import { productLines } from './words/products.ts';
import type { Stored, World } from './world.ts';

const html = (text: string) => `<p>${text}</p>`;

/** Standard comments on surfaces are kept as sections, too, but belong to no part of a building. */
export const isComment = (code: unknown) => String(code).startsWith('RM');

/** Fills a world of its own: the names of its resources are the tables of the catalogue. */
export function addCatalog(catalog: World): void {
  // Kept by name, because painting systems name their top coat instead of giving an id.
  const products = new Map(productLines.map(({ name }, at) => [name, addPaint(catalog, name, at)]));
  const filters = addFilters(catalog);
  for (const system_set_id of itemIds('SelectionSpecificationSystemSets')) {
    const newBuild = system_set_id === itemId('SelectionSpecificationSystemSets', 'New build') ? 1 : 0;
    const sections = addSections(catalog, system_set_id);
    // `bases` stays beside the row because it isn't stored in it; the loop over the parts needs it
    // to decide on links.
    const treatments = preTreatments.map(([code, name, text, bases]) => ({
      bases,
      row: catalog.add('pre_treatments', {
        code,
        name,
        description: html(text),
        system_set_id,
        active: 1,
        m2_per_liter: 12,
        number_of_layers: 1,
      }),
    }));
    const systems = addSystems(catalog, system_set_id, { products, filters, sections });
    // A part exists once in every set, told apart by the first letter of its code: the third has
    // weight 30 and is `N03` for new build, `O03` elsewhere.
    buildingParts.forEach(({ name, base, inside }, at) => {
      const part = catalog.add('building_parts', {
        system_set_id,
        base_id: itemId('SelectionBuildingPartBase', base),
        is_inside: inside ? 1 : 0,
        is_new: newBuild,
        weight: (at + 1) * 10,
        name,
        code: `${newBuild ? 'N' : 'O'}${String(at + 1).padStart(2, '0')}`,
      });
      const building_part_id = part.id;
      for (const { row, bases } of treatments) {
        // A treatment without `bases` suits every part. `??` replaces only a missing list, so a
        // list that lacks this base still gives false.
        if (bases?.includes(base) ?? true)
          catalog.add('building_part_pre_treatment', { building_part_id, pre_treatment_id: row.id });
      }
      for (const { id, code } of sections) {
        // Every part gets all sections of its set except the comments, which `isComment` tells by
        // their code.
        if (!isComment(code)) catalog.add('building_part_section', { building_part_id, section_id: id });
      }
      for (const { row, bases } of systems) {
        // Unlike treatments, painting systems must list their bases; there is no default that
        // suits all.
        if (bases.includes(base))
          catalog.add('building_part_painting_system', { building_part_id, painting_system_id: row.id });
      }
    });
  }
  // Outside the loop, as score items depend on the base of a part and not on the system set.
  addScoreItems(catalog);
}

function addPaint(catalog: World, name: string, at: number): Stored {
  // Codes count from `V001`. The thinner follows from the name, with case: `Steel` or `Gloss` in
  // it means white spirit, anything else water.
  return catalog.add('varuredid_products', {
    code: `V${String(at + 1).padStart(3, '0')}`,
    name,
    thinning_agent: name.includes('Steel') || name.includes('Gloss') ? 'White spirit' : 'Water',
    thinning_ratio: '5 %',
    dft: '35 µm',
    wft: '90 µm',
    country_id: countryId[catalog.edition],
    image_url: null,
  });
}

/** Filter options by their name. */
function addFilters(catalog: World): Map<string, Stored> {
  // Both filters share this map, so the name of an option has to be unique across them; a repeated
  // name would replace the earlier option.
  const options = new Map<string, Stored>();
  for (const [code, name, values] of [
    ['GL', 'Gloss', ['Matt', 'Satin', 'High gloss']],
    ['TH', 'Thinner', ['Water', 'Solvent']],
  ] as const) {
    const filter = catalog.add('painting_system_filters', { code, name });
    values.forEach((value, at) => {
      // Codes join the filter and the place: `Satin` becomes `GL2`, `Solvent` becomes `TH2`.
      options.set(
        value,
        catalog.add('painting_system_filter_options', {
          painting_system_filter_id: filter.id,
          code: `${code}${at + 1}`,
          name: value,
        }),
      );
    });
  }
  return options;
}

function addSections(catalog: World, system_set_id: number): Stored[] {
  // Gives one flat list over all groups, in the order of the word list, from which callers pick by
  // code.
  return sectionGroups.flatMap(({ code, name, sections }, place) => {
    const group = catalog.add('section_groups', {
      system_set_id,
      code,
      name,
      active: 1,
      sort_order: place + 1,
      used_for_painting_systems: code === 'QU' ? 1 : 0,
    });
    const rows = sections.map(([title, text], at) =>
      catalog.add('sections', {
        system_set_id,
        section_group_id: group.id,
        code: `${code}${at + 1}`,
        name: title,
        description: html(text),
        related_id: null,
        sort_order: at + 1,
        active: 1,
      }),
    );
    // The link can be set only now that the second row has its id. The `GE` group needs at least
    // two sections for it.
    if (code === 'GE') rows[0]!['related_id'] = rows[1]!.id;
    return rows;
  });
}

/**
 * What has to exist before systems can be added. Products and filters serve all sets; the sections
 * are those of one set.
 */
interface Parts {
  products: Map<string, Stored>;
  filters: Map<string, Stored>;
  sections: Stored[];
}

function addSystems(catalog: World, system_set_id: number, { products, filters, sections }: Parts) {
  // The first section of the `QU` group, which every painting system here is tied to; its group is
  // also that of the layers.
  const quality = sections.find(section => section['code'] === 'QU1')!;
  return paintingSystems.map(({ code, name, topCoat, bases, gloss, thinner, warranty }, at) => {
    const paint = products.get(topCoat)!;
    // Maintenance follows from the warranty: 5 gives a check of 3 and a repaint of 7, while 6
    // gives 4 and 8.
    const row = catalog.add('painting_systems', {
      system_set_id,
      code,
      name,
      top_coat_name: topCoat,
      description: html(`One coat of primer where needed, one intermediate coat and one finishing coat of ${topCoat}.`),
      maintenance_base: 0,
      maintenance_check: warranty > 5 ? 4 : 3,
      maintenance_repaint: warranty + 2,
      warranty,
      active: 1,
      sort_order: at + 1,
    });
    // Each system gets two layers of its own, both with its top coat, even where another system
    // uses the same paint. `place` keeps the intermediate coat before the finishing one.
    ['Intermediate coat', 'Finishing coat'].forEach((layerName, place) => {
      const layer = catalog.add('painting_system_layers', {
        name: layerName,
        description: `${layerName} of ${topCoat}`,
        m2_per_liter: 11,
        number_of_layers: 1,
        section_group_id: quality['section_group_id'],
        varuredid_product_id: paint.id,
        cost: 3.8,
        area: 1,
        sort_order: place + 1,
      });
      catalog.add('painting_system_painting_system_layer', {
        painting_system_id: row.id,
        painting_system_layer_id: layer.id,
      });
      // The same section is linked twice to a system, once for each layer; the layer id and the
      // weight tell the two links apart.
      catalog.add('painting_system_section', {
        painting_system_id: row.id,
        section_id: quality.id,
        painting_system_layer_id: layer.id,
        varuredid_product_id: paint.id,
        weight: place + 1,
        number_of_coats: 1,
      });
    });
    // Both names have to match an option made by `addFilters`, or the lookup finds nothing to take
    // an id from.
    for (const option of [gloss, thinner]) {
      catalog.add('paint_sys_paint_sys_filter_opt', {
        painting_system_id: row.id,
        painting_system_filter_option_id: filters.get(option)!.id,
      });
    }
    return { row, bases };
  });
}

function addScoreItems(catalog: World): void {
  for (const base_id of itemIds('SelectionBuildingPartBase')) {
    // Every defect is repeated for every base, and the weights start again at 1 for each: 10
    // defects and 4 bases would give 40 rows.
    defects.forEach(([classification, description], at) => {
      const classification_id = itemId('SelectionScoreItemClassifications', classification);
      catalog.add('nen2767_score_items', { classification_id, base_id, description, weight: at + 1 });
    });
  }
}
