import type { RemoteFindParams, RemoteRuleQuery } from '../../data/remote-params';
import { all, any, equal, isIn } from '../../sync/remote-queries';
import { ModelClassName } from '../common/model-classes';

const { USER, CONTACT, VISIT } = ModelClassName;

/** The colleagues who take part in the visits. */
export const crmAttendees = (ofVisits: RemoteRuleQuery): RemoteFindParams => ({
  limit: 500,
  include: ['attendable'],
  appends: ['false'],
  query: all(equal('attendable_type', 'string', USER), equal('targetable_type', 'string', VISIT), ...ofVisits.rules),
});

/** The contacts who take part in the visits, and of the colleagues those who report to the user. */
export const salesForceAttendees = (ofVisits: RemoteRuleQuery, reportIds: number[]): RemoteFindParams => ({
  limit: 500,
  appends: ['false'],
  query: all(
    equal('targetable_type', 'string', VISIT),
    ...ofVisits.rules,
    any(equal('attendable_type', 'string', USER), equal('attendable_type', 'string', CONTACT)),
    any(isIn('attendable_id', 'integer', reportIds), equal('attendable_type', 'string', CONTACT)),
  ),
});
