import { judgeFailure } from './job-failure';
import { UPLOAD } from './job-request';

const REPORT = 'specification_report_generation_1';

test.each<[string, string, number, number, object, number, boolean]>([
  ['a refused upload', UPLOAD, 0, 2, { status: 422 }, 2, true],
  ['an upload that the server stumbles over', UPLOAD, 0, 2, { status: 500 }, 2, false],
  ['an upload that it stumbles over again and again', UPLOAD, 9, 2, { status: 500 }, 2, false],
  ['a report whose approval is refused twice', 'submitReportToApproval', 1, 2, { status: 404 }, 2, true],
  ['other work refused once', 'a', 0, 2, { status: 422 }, 2, false],
  ['other work refused twice', 'a', 1, 2, { status: 422 }, 2, true],
  ['a quota of one', 'a', 0, 1, new Error('x'), 1, true],
  ['no answer', 'a', 0, 1, { status: -1 }, 2, false],
  ['an expired sign-in', 'a', 0, 1, { status: 401 }, 2, false],
  ['too many requests', UPLOAD, 1, 2, { status: 429 }, 3, false],
  ['timed out', 'a', 3, 5, { status: -4 }, 6, false],
  ['the sixth network failure', 'a', 5, 7, { status: 504 }, 8, true],
  ['that of an upload', UPLOAD, 5, 7, { status: 502 }, 8, false],
  ['that of a report on its way to approval', 'submitReportToApproval', 5, 7, { status: -1 }, 8, false],
  ['an upload that the server stumbles over after a long outage', UPLOAD, 20, 22, { status: 500 }, 22, false],
  ['an upload whose answer finds the disk full', UPLOAD, 1, 2, new Error('database or disk is full'), 3, false],
  ['a report whose server is away', REPORT, 0, 2, { status: 503 }, 3, true],
])('%s', (_case, name, attempts, max_retries, error, quota, isCanceled) => {
  const verdict = judgeFailure({ name, attempts, max_retries, payload_value: { event: name } }, error);
  expect([verdict.attempts, verdict.max_retries, !!verdict.canceledBecause]).toEqual([attempts + 1, quota, isCanceled]);
});
