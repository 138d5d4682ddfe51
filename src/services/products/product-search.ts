import type { SqlPart } from '../../data/sql/rule-query';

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

const distinct = (column: string, name: keyof ProductFilterMatch): string =>
  `json_group_array(DISTINCT ${column}) FILTER (WHERE ${column} IS NOT NULL) AS ${name}`;

/** Answers one row with three JSON lists: the links of all products would be tens of thousands of rows. */
export function productSearchQuery({
  productSearchTerm = '',
  productFilterIds = [],
  productColorId,
  storeTypeId,
}: ProductSearch): SqlPart {
  const conditions: [text: string, value: unknown][] = [['p.name LIKE ?', `%${productSearchTerm}%`]];
  if (productFilterIds.length) {
    conditions.push(['ppf.product_filter_id IN (SELECT value FROM json_each(?))', JSON.stringify(productFilterIds)]);
  }
  if (productColorId) conditions.push(['ppc.product_color_id = ?', productColorId]);
  if (storeTypeId) {
    conditions.push(['p.id IN (SELECT product_id FROM product_store_types WHERE store_type_id = ?)', storeTypeId]);
  }
  return {
    text: `SELECT ${distinct('p.id', 'productIds')},
        ${distinct('ppf.product_filter_id', 'filterIds')},
        ${distinct('ppc.product_color_id', 'colorIds')}
      FROM products p
      LEFT JOIN product_product_filters ppf ON ppf.product_id = p.id
      LEFT JOIN product_product_colors ppc ON ppc.product_id = p.id
      WHERE ${conditions.map(([text]) => text).join(' AND ')}`,
    values: conditions.map(([, value]) => value),
  };
}
