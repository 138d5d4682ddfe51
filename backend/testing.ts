import type { DemoData, Row } from './demo/types.ts';
import { startBackend, type RunningBackend } from './server.ts';

export const demoData = (resources: Record<string, Row[]>, more: Partial<DemoData> = {}): DemoData => ({
  users: ['ann', 'ben'].map(username => ({
    username,
    password: 'demo1234',
    description: '',
    uuid: `user-${username}`,
  })),
  resources: {
    users: [
      {
        uuid: 'user-ann',
        id: 1,
        username: 'ann',
        manager_id: 2,
        country_id: 152,
        permissions: ['app_login'],
        roles: [],
      },
      { uuid: 'user-ben', id: 2, username: 'ben', manager_id: null, country_id: 21, permissions: [], roles: [] },
    ],
    ...resources,
  },
  stdLists: [],
  caseLists: [],
  cases: [],
  catalog: {},
  files: {},
  ...more,
});

export interface Answer<T> {
  status: number;
  data: T;
  message?: string;
  meta?: { pagination: { total: number; count: number; current_page: number; total_pages: number } };
}

export type Call = <T = Row>(method: string, path: string, body?: unknown) => Promise<Answer<T>>;

export interface TestBackend extends RunningBackend {
  /** Calls the main back end as a user. */
  as(username: string): Promise<Call>;
}

export async function startTestBackend(data: DemoData): Promise<TestBackend> {
  const backend = await startBackend({ data });
  const headers = { 'Content-Type': 'application/json' };
  const as = async (username: string): Promise<Call> => {
    const body = JSON.stringify({ username, password: 'demo1234' });
    const signIn = await fetch(`${backend.url}/auth/auth/login`, { method: 'POST', headers, body });
    const token = ((await signIn.json()) as Record<string, string>)['varnhold-jwt'];
    return async <T>(method: string, path: string, content?: unknown) => {
      const answer = await fetch(`${backend.url}/api/${path}`, {
        method,
        headers: { ...headers, Authorization: `Bearer ${token}` },
        body: content === undefined ? undefined : JSON.stringify(content),
      });
      return { status: answer.status, ...((await answer.json()) as Omit<Answer<T>, 'status'>) };
    };
  };
  return { ...backend, as };
}

/** Parameters as the app sends them. */
export const listPath = (resource: string, { query, ...params }: Record<string, unknown> = {}): string => {
  const texts = Object.entries(params).map(([name, value]) => [name, String(value)]);
  if (query) texts.push(['query', JSON.stringify(query)]);
  return `${resource}?${new URLSearchParams(Object.fromEntries(texts) as Record<string, string>)}`;
};
