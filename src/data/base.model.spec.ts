import { Project } from './entities/projects';
import { toEntity } from './entity-copy';

test('a new record is due, a record from the server is not', () => {
  const made = new Project();
  made.onInsert();
  expect(made.needsSync()).toBe(true);
  expect(made.created_at).toBe(made.updated_at);
  const received = Object.assign(new Project(), { updated_at: '2024-01-01 10:00:00' });
  received.onInsert();
  expect(received.needsSync()).toBe(false);
});

test('a row from the server cannot replace what a record does', () => {
  const row = JSON.parse('{ "uuid": "a", "needsSync": "x", "__proto__": { "onInsert": "x" } }');
  const record = toEntity(Project, row);
  record.onInsert();
  expect([record.uuid, record.needsSync()]).toEqual(['a', true]);
});
