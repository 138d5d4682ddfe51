import { Attachment, Case, Task } from '.';

afterEach(() => vi.unstubAllEnvs());

test('the due time is exchanged with its offset and stored in UTC', () => {
  vi.stubEnv('TZ', 'Europe/Amsterdam');
  const task = new Task();
  task.due_datetime_iso = '2024-03-05T14:30:00+02:00';
  expect(task.due_datetime).toBe('2024-03-05 12:30');
  expect(task.due_datetime_iso).toBe('2024-03-05T13:30:00+01:00');
  task.due_datetime_iso = '2024-03-05T14:30:00';
  expect(task.due_datetime).toBe('2024-03-05 14:30');
});

test('time stamps of cases become UTC text, so that a received case is not due', () => {
  const received = Object.assign(new Case(), { created_at: '2024-03-05T14:30:00+02:00' });
  received.onInsert();
  expect(received.created_at).toBe('2024-03-05 12:30:00');
  expect(received.updated_at).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/);

  const changed = Object.assign(new Case(), {
    updated_at: '2024-03-05T10:00:00.000000Z',
    synced_at: '2024-03-05 11:00:00',
    noRefreshUpdateAt: true,
  });
  changed.onUpdate();
  changed.convertTimeStamps();
  expect(changed.needsSync()).toBe(false);
});

test.each([
  [null, '[{"caption":""},{"weight":100}]'],
  [{ caption: 'front' }, '[{"caption":"front"}]'],
  [[{ caption: 'a' }, { weight: 2 }], '[{"caption":"a"},{"weight":2}]'],
  ['note', '"note"'],
])('metadata %j is stored as %s', (metadata, stored) => {
  const attachment = new Attachment();
  expect(attachment.metadata).toEqual([{ caption: '' }, { weight: 100 }]);
  attachment.metadata = metadata;
  expect(attachment.meta).toBe(stored);
});
