import { QueueJob } from '.';

test.each([
  ['single_sync_visits_1b4e28ba-2fa1-11d2-883f-0016d3cca427', 'single_sync_visits'],
  ['a_x_b_x', 'a_b'],
  ['cleanup', 'cleanup'],
])('the label of %s', (name, label) => {
  expect(Object.assign(new QueueJob(), { name }).label).toBe(label);
});

test('a damaged payload or message does not break the queue', () => {
  const job = Object.assign(new QueueJob(), { payload: '{"event":', finish_message: null });
  expect([job.payload_value, job.finish_message_value]).toEqual([{}, undefined]);
});
