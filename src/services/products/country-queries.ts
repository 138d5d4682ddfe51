import type { RemoteFindParams, RemoteRule, RemoteRuleQuery } from '../../data/remote-params';
import { all, changedSince, equal } from '../../sync/remote-queries';

/** A group whose rules are asked of a related record. */
interface RelatedQuery extends RemoteRuleQuery {
  relation: { name: string; table: string };
}

const related = (name: string, table: string, rule: RemoteRule | RemoteRuleQuery): RelatedQuery => ({
  ...all(rule),
  relation: { name, table },
});

export const ofCountry = (countryId: number | null | undefined, since: string): RemoteFindParams => ({
  query: all(equal('country_id', 'integer', countryId), changedSince(since)),
  appends: ['false'],
  limit: 1000,
});

/** Links belong to the country of the one who owns the record at their end. */
export function ofOwnersCountry(
  relation: string,
  table: string,
  countryId: number | null | undefined,
  since: string,
): RemoteFindParams {
  const inCountry = equal(`${relation}.owner.country_id`, 'integer', countryId);
  return {
    query: all(all(related(relation, table, related('owner', 'users', inCountry))), changedSince(since)),
    appends: ['false'],
    limit: 1000,
  };
}
