import type { RemoteFindParams } from '../../data/remote-params';
import { all, any, changedSince, equal, isIn } from '../../sync/remote-queries';
import { ModelClassName } from '../common/model-classes';

const { USER, CONTACT, VISIT } = ModelClassName;

/** The colleagues who take part in the visits. */
export const crmAttendees = (visitIds: number[], since: string): RemoteFindParams => ({
  limit: 500,
  include: ['attendable'],
  appends: ['false'],
  query: all(
    equal('attendable_type', 'string', USER),
    equal('targetable_type', 'string', VISIT),
    isIn('targetable_id', 'string', visitIds),
    changedSince(since),
  ),
});

/** The contacts who take part in the visits, and of the colleagues those who report to the user. */
export const salesForceAttendees = (visitIds: number[], reportIds: number[], since: string): RemoteFindParams => ({
  limit: 500,
  appends: ['false'],
  query: all(
    equal('targetable_type', 'string', VISIT),
    isIn('targetable_id', 'string', visitIds),
    any(equal('attendable_type', 'string', USER), equal('attendable_type', 'string', CONTACT)),
    changedSince(since),
    any(isIn('attendable_id', 'integer', reportIds), equal('attendable_type', 'string', CONTACT)),
  ),
});
