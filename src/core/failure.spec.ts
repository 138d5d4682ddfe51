import * as failure from './failure';

test.each<[string, unknown, string[]]>([
  ['a request of the web view that did not leave', { status: 0, statusText: 'Unknown Error' }, ['isNetworkFailure']],
  ['another failure of the web view', { status: 0, statusText: 'OK' }, []],
  ['a server that is away', { status: 503 }, ['isNetworkFailure']],
  ['a server that stumbles', { status: 500 }, ['isItsOwnFault']],
  ['an expired sign-in', { status: 401 }, ['isSignedOut', 'isWelcomeLater']],
  ['a record that is gone', { status: 404 }, ['isItsOwnFault', 'isMissing', 'isRefusal']],
  ['a full disk', new Error('database or disk is full'), ['isStorageFull']],
  ['a failure without a word', undefined, []],
])('%s', (_case, error, meanings) => {
  const rules = Object.entries(failure).filter(([, rule]) => typeof rule === 'function' && rule(error));
  expect(rules.map(([name]) => name).sort()).toEqual(meanings);
});
