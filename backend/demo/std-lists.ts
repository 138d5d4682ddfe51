/*
 * Builds the option lists of an edition as maps from id to text, and finds ids by their text for
 * code that fills rows. Most ids are not stored but counted up from the first id of a list, so
 * stdLists(), itemId() and itemIds() agree only as long as they use the same first ids and the
 * same order of values.
 */
import type { DemoOptions, StdListOptions } from './types.ts';
import { countries } from './words/countries.ts';
import { listedIds, numberedLists, productCategories, regionsOfSales, subCategoryKinds } from './words/std-lists.ts';

const OTHER_SUB_CATEGORY = 8940111;

export function stdLists(edition: DemoOptions['edition']): StdListOptions[] {
  const lists: Record<string, Record<string, string>> = {
    ...listedIds,
    SelectionCountries: countries,
    SelectionProjectRegionOfSales: regionsOfSales[edition],
    SelectionOpportunityProductCategory: numbered(
      8930001,
      productCategories.map(([name]) => name),
    ),
    SelectionOpportunityProductSubCategory: subCategories(),
  };
  // Added last, so a numbered list replaces one of the same name above.
  for (const [name, [firstId, values]] of Object.entries(numberedLists)) lists[name] = numbered(firstId, values);
  // Sorted by plain character codes, so the order does not depend on the machine's language.
  return Object.entries(lists)
    .map(([name, options]) => ({ name, options }))
    .sort((a, b) => (a.name < b.name ? -1 : 1));
}

/** Id of the item with this value; a misspelt value is an error at once, not a row that points nowhere. */
export function itemId(list: keyof typeof numberedLists, value: string): number {
  // The place decides the id: with a first id of 100 the third value is 102. Inserting a value
  // earlier in a list moves all ids after it.
  const [firstId, values] = numberedLists[list]!;
  const at = values.indexOf(value);
  if (at < 0) throw new Error(`${list} has no "${value}"`);
  return firstId + at;
}

export function itemIds(list: keyof typeof numberedLists): number[] {
  const [firstId, values] = numberedLists[list]!;
  return values.map((_, at) => firstId + at);
}

function numbered(firstId: number, values: string[]): Record<string, string> {
  return Object.fromEntries(values.map((value, at) => [String(firstId + at), value]));
}

function subCategories(): Record<string, string> {
  const options: Record<string, string> = { [OTHER_SUB_CATEGORY]: 'Other' };
  for (const [category, ids] of productCategories) {
    // These ids are listed rather than counted: 12 becomes 8940012. The kind goes by position, and
    // 111 must stay free for 'Other'.
    ids.forEach((id, at) => (options[8940000 + id] = `${category}, ${subCategoryKinds[at]}`));
  }
  return options;
}
