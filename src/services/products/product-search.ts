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

const distinct = (column: string, name: keyof ProductFilterMatch): string =>
  `json_group_array(DISTINCT ${column}) FILTER (WHERE ${column} IS NOT NULL) AS ${name}`;

/** Answers one row with three JSON lists: the links of all products would be tens of thousands of rows. */
export function productSearchQuery({
  productSearchTerm = '',
  productFilterIds = [],
  productColorId,
  storeTypeId,
}: ProductSearch): SqlPart {
  const conditions = [likeCondition('p.name', `%${productSearchTerm}%`)];
  const add = (text: string, value: unknown) => void conditions.push({ text, values: [value] });
  if (productFilterIds.length) {
    add('ppf.product_filter_id IN (SELECT value FROM json_each(?))', JSON.stringify(productFilterIds));
  }
  if (productColorId) add('ppc.product_color_id = ?', productColorId);
  if (storeTypeId) add('p.id IN (SELECT product_id FROM product_store_types WHERE store_type_id = ?)', storeTypeId);
  const where = join(conditions, ' AND ');
  return {
    text: `SELECT ${distinct('p.id', 'productIds')},
        ${distinct('ppf.product_filter_id', 'filterIds')},
        ${distinct('ppc.product_color_id', 'colorIds')}
      FROM products p
      LEFT JOIN product_product_filters ppf ON ppf.product_id = p.id
      LEFT JOIN product_product_colors ppc ON ppc.product_id = p.id
      WHERE ${where.text}`,
    values: where.values,
  };
}
