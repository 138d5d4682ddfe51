import { HttpFailure } from '../../../platform/http-client';
import { ReportDataFailure, toDgsError } from './dgs-error';

const refused = (body: string, status = 400) => new HttpFailure(status, body, '/document/generate');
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
const unknown = { summary: 'Unknown Error!', explanation: '', errors: [] };

it.each([
  ['a refusal', refused(`ERROR: ${JSON.stringify(problem)}`), readable],
  ['a refusal in an envelope', refused(`ERROR: ${JSON.stringify({ error: problem })}`), readable],
  ['a refusal without details', refused('ERROR: {}'), unknown],
  ['a refusal that is no JSON', refused('ERROR: <html>'), unknown],
  ['a refusal of another form', refused('Bad request'), unknown],
  ['another status', refused(`ERROR: ${JSON.stringify(problem)}`, 500), unknown],
  ['a fault in the code', new TypeError('x is undefined'), unknown],
  [
    'missing report data',
    new ReportDataFailure('/report-data', refused('Not found', 404)),
    {
      summary: 'Error retrieving Specification Data from Parvel',
      explanation: 'URL: /report-data',
      errors: ['Not found'],
    },
  ],
])('explains %s', (_case, error, expected) => expect(toDgsError(error)).toEqual(expected));
