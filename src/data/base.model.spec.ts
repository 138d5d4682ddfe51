import { Project } from './entities/projects';

test('a new record is due, a record from the server is not', () => {
  const made = new Project();
  made.onInsert();
  expect(made.needsSync()).toBe(true);
  expect(made.created_at).toBe(made.updated_at);
  const received = Object.assign(new Project(), { updated_at: '2024-01-01 10:00:00' });
  received.onInsert();
  expect(received.needsSync()).toBe(false);
});
