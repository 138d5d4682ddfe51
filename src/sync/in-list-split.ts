import { chunksOf } from '../core/chunks';
import type { RemoteFindParams, RemoteRule, RemoteRuleQuery } from '../data/remote-params';

/** The longest list that a request address carries safely. */
export const MAX_ITEMS_PER_RULE = 50;

type Path = number[];

function findLongLists({ rules }: RemoteRuleQuery, path: Path = []): Path[] {
  return rules.flatMap((member, index) => {
    const here = [...path, index];
    if ('rules' in member) return findLongLists(member, here);
    const isList = (member.operator === 'in' || member.operator === 'not_in') && Array.isArray(member.value);
    return isList && (member.value as unknown[]).length > MAX_ITEMS_PER_RULE ? [here] : [];
  });
}

const memberAt = (query: RemoteRuleQuery, path: Path): RemoteRule =>
  path.reduce<RemoteRule | RemoteRuleQuery>(
    (member, index) => (member as RemoteRuleQuery).rules[index],
    query,
  ) as RemoteRule;

/** The query with another value at the path; everything beside the path is shared, since lists can be very long. */
function withValue(query: RemoteRuleQuery, [index, ...path]: Path, value: unknown): RemoteRuleQuery {
  const rules = [...query.rules];
  const member = rules[index];
  rules[index] = 'rules' in member ? withValue(member, path, value) : { ...member, value };
  return { ...query, rules };
}

/** Cuts the first long "in" list over several requests; a second one is sent whole, with a warning. */
export function splitLongList(params: RemoteFindParams): RemoteFindParams[] {
  const [first, ...others] = params.query ? findLongLists(params.query) : [];
  if (others.length) {
    console.warn(
      'Attention, two or more IN operation with more than 50 elements is not recommended, it could lead to 414 error. ' +
        'Please break it in two or more requests.',
    );
  }
  if (!first || memberAt(params.query!, first).operator !== 'in') return [params];
  const values = memberAt(params.query!, first).value as unknown[];
  return chunksOf(values, MAX_ITEMS_PER_RULE).map(part => ({
    ...params,
    query: withValue(params.query!, first, part),
  }));
}
