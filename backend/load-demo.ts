import { buildDemo } from './demo/index.ts';
import type { DemoData, DemoOptions } from './demo/types.ts';

/** "empty" keeps what every user needs to sign in and to name things, and drops his work. */
export function loadDemo(edition: DemoOptions['edition'], size: DemoOptions['size'] | 'empty'): DemoData {
  const data = buildDemo({ now: new Date(), edition, size: size === 'empty' ? 'demo' : size });
  if (size !== 'empty') return data;
  return { ...data, resources: { users: data.resources['users'] ?? [] }, cases: [], files: {} };
}
