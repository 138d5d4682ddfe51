import type { RemoteRuleQuery } from '../../data/remote-params';
import { any, changedSince, from } from '../../sync/remote-queries';

/** A changed account brings its own along again: it may be new to this device while they are old. */
export const changedWithAccount = (since: string): RemoteRuleQuery =>
  any(...changedSince(since).rules, from('account.updated_at', since));
