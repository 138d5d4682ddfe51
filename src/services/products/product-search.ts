import { join, likeCondition, type SqlPart } from '../../data/sql/rule-query';

export interface ProductSearch {
  productSearchTerm?: string;
  productFilterIds?: number[];
  productColorId?: number | null;
  storeTypeId?: number | null;
}

export interface ProductFilterMatch {
  productIds: number[];
  filterIds: number[];
  colorIds: number[];
}

const asList = (column: string, name: keyof ProductFilterMatch, from: string): string =>
  `(SELECT json_group_array(DISTINCT ${column}) FROM ${from}) AS ${name}`;

const MATCHING = 'product_id IN (SELECT id FROM matching)';

/**
 * Answers one row with three JSON lists. Each kind of link is looked at by itself: joined they would be as many rows as
 * a product's filters times its colours.
 */
export function productSearchQuery({
  productSearchTerm = '',
  productFilterIds = [],
  productColorId,
  storeTypeId,
}: ProductSearch): SqlPart {
  const filter = {
    text: 'product_filter_id IN (SELECT value FROM json_each(?))',
    values: [JSON.stringify(productFilterIds)],
  };
  const color = { text: 'product_color_id = ?', values: [productColorId] };
  const storeType = { text: 'store_type_id = ?', values: [storeTypeId] };
  const filters = productFilterIds.length ? [filter] : [];
  const colors = productColorId ? [color] : [];
  const linked = (table: string, links: SqlPart[]): SqlPart[] =>
    links.map(({ text, values }) => ({ text: `id IN (SELECT product_id FROM ${table} WHERE ${text})`, values }));
  const matching = join(
    [
      likeCondition('name', `%${productSearchTerm}%`),
      ...linked('product_product_filters', filters),
      ...linked('product_product_colors', colors),
      ...linked('product_store_types', storeTypeId ? [storeType] : []),
    ],
    ' AND ',
  );
  const filterLinks = join([{ text: MATCHING, values: [] }, ...filters], ' AND ');
  const colorLinks = join([{ text: MATCHING, values: [] }, ...colors], ' AND ');
  return {
    text: `WITH matching AS MATERIALIZED (SELECT id FROM products WHERE id IS NOT NULL AND ${matching.text})
      SELECT ${asList('id', 'productIds', 'matching')},
        ${asList('product_filter_id', 'filterIds', `product_product_filters WHERE ${filterLinks.text}`)},
        ${asList('product_color_id', 'colorIds', `product_product_colors WHERE ${colorLinks.text}`)}`,
    values: [...matching.values, ...filterLinks.values, ...colorLinks.values],
  };
}
