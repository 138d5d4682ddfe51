import { parseErrorMessage } from './error-message';

test.each([
  [{ error: '<html><h1>Server Error</h1></html>', message: 'Http failure' }, 'Server Error'],
  [{ error: 'plain', message: '<b>Bad gateway</b>' }, 'Bad gateway'],
  [{ error: '{"message":"Invalid data"}', message: 'Http failure' }, 'Invalid data'],
  [{ error: '{"code":7}', message: 'Http failure' }, undefined],
  [{ error: 'a < b and c > d', message: 'Http failure' }, 'Http failure'],
  [{ message: 'No answer' }, 'No answer'],
  [{}, undefined],
])('%j says %j', (error, message) => {
  expect(parseErrorMessage(error)).toBe(message);
});
