import type { DemoData, DemoUser, Row } from './demo/types.ts';
import { completeLinks } from './links.ts';
import type { Store } from './store.ts';

export const catalogResource = (table: string): string => `catalog/${table}`;

/** Fills an empty store. Rows get what the server would have given them: id, times, both forms of their links. */
export function seedStore(store: Store, data: DemoData, now: string): void {
  const catalog = Object.entries(data.catalog).map(([table, rows]): [string, Row[]] => [catalogResource(table), rows]);
  const resources = new Map([...Object.entries(data.resources), ...catalog, ['cases', data.cases]]);
  for (const [name, rows] of resources) resources.set(name, withServerColumns(rows, now));
  const find = finder(resources);
  store.transaction(() => {
    for (const [name, rows] of resources) {
      for (const row of rows) completeLinks(name, row, find);
      store.put(name, ...(name === 'users' ? rows.map(withEnvelopes) : rows));
    }
    for (const [uuid, file] of Object.entries(data.files)) store.setFile(uuid, file);
    store.setSetting('users', data.users);
    store.setSetting('stdLists', data.stdLists);
    store.setSetting('caseLists', data.caseLists);
    store.setSetting('catalogTables', Object.keys(data.catalog));
  });
}

export const signInUsers = (store: Store): DemoUser[] => store.setting<DemoUser[]>('users') ?? [];

function withServerColumns(rows: Row[], now: string): Row[] {
  let last = rows.reduce((highest, { id = 0 }) => Math.max(highest, id), 0);
  return rows.map(row => {
    const created = row.created_at ?? now;
    return { ...row, id: row.id ?? ++last, created_at: created, updated_at: row.updated_at ?? created };
  });
}

const withEnvelopes = (user: Row): Row => ({
  ...user,
  roles: { data: user['roles'] ?? [] },
  permissions: { data: user['permissions'] ?? [] },
});

function finder(resources: Map<string, Row[]>): Parameters<typeof completeLinks>[2] {
  const indexes = new Map<string, Map<string | number | undefined, Row>>();
  return (resource, key, value) => {
    const name = `${resource}.${key}`;
    let index = indexes.get(name);
    if (!index) indexes.set(name, (index = new Map(resources.get(resource)?.map(row => [row[key], row]))));
    return index.get(value);
  };
}
