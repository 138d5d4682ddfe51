import { HttpFailure, NO_ANSWER, TIMED_OUT } from '../../../platform/http-client';
import { ReportDataFailure, toDgsError } from './dgs-error';

const refused = (body: string, status = 400, statusText = '') =>
  new HttpFailure(status, body, '/document/generate', {}, statusText);
const short = (summary: string) => ({ summary, explanation: '', errors: [] });
const unanswered = (summary: string) => ({ ...short(summary), explanation: 'reports.message.error.perhapsMade' });
const problem = {
  message: 'Template error',
  properties: {
    explanation: 'The template has errors',
    errors: [{ properties: { explanation: 'Tag not closed' } }, {}, { properties: { explanation: '' } }],
  },
};
const readable = {
  summary: 'Template error',
  explanation: 'The template has errors',
  errors: ['Tag not closed'],
};
const unknown = short('reports.message.error.unknown');

it.each([
  ['a refusal', refused(`ERROR: ${JSON.stringify(problem)}`), readable],
  ['a refusal in an envelope', refused(`ERROR: ${JSON.stringify({ error: problem })}`), readable],
  ['a refusal without details', refused('ERROR: {}'), unknown],
  ['a refusal that is no JSON', refused('ERROR: <html>'), short('HTTP 400')],
  ['a refusal of another form', refused('Bad request', 400, 'Bad Request'), short('Bad Request')],
  ['another status', refused(`ERROR: ${JSON.stringify(problem)}`, 500), short('HTTP 500')],
  ['no network', refused('', NO_ANSWER), unanswered('reports.message.error.noConnection')],
  ['a slow server', refused('', TIMED_OUT), unanswered('reports.message.error.tookTooLong')],
  ['a fault in the code', new TypeError('x is undefined'), unknown],
  [
    'missing report data',
    new ReportDataFailure('/report-data', refused('Not found', 404)),
    {
      summary: 'reports.message.error.specificationData',
      explanation: 'URL: /report-data',
      errors: ['Not found'],
    },
  ],
])('explains %s', (_case, error, expected) => expect(toDgsError(error)).toEqual(expected));
