export type RemoteOperator = 'equal' | 'not_equal' | 'in' | 'not_in' | 'greater_or_equal';

export interface RemoteRule {
  id: string;
  field: string;
  type: 'date' | 'integer' | 'string' | 'text';
  input: 'text' | 'select';
  operator: RemoteOperator;
  value: unknown;
}

export interface RemoteRuleQuery {
  condition: 'AND' | 'OR';
  rules: (RemoteRule | RemoteRuleQuery)[];
}

/** What a list read asks of the back end. */
export interface RemoteFindParams {
  query?: RemoteRuleQuery;
  limit?: number;
  page?: number;
  include?: string[];
  appends?: string[];
  fields?: string[];
  sort?: string;
  filter?: string;
  customs?: Record<string, string>;
}

const LISTS = ['fields', 'appends', 'include'];

export function nativeParams(params: RemoteFindParams): Record<string, string> {
  const sent = Object.entries(params).filter(([, value]) => value);
  return Object.fromEntries(
    sent.map(([name, value]) => [name, LISTS.includes(name) ? value.join(',') : JSON.stringify(value)]),
  );
}

/** The parameters in the order in which the back end's own clients send them. */
export function searchParams(params: RemoteFindParams): [string, string][] {
  const { fields, limit, query, include, page, sort, customs = {}, filter, appends } = params;
  const entries: [string, string | undefined][] = [
    ['fields', fields?.join(',')],
    ['limit', limit?.toString()],
    ['query', query && Object.keys(query).length ? JSON.stringify(query) : undefined],
    ['include', include?.length ? include.join(',') : undefined],
    ['page', page?.toString()],
    ['sort', sort],
    ...Object.entries(customs),
    ['filter', filter],
    ['appends', appends?.join(',')],
  ];
  return entries.filter((entry): entry is [string, string] => entry[1] !== undefined);
}
