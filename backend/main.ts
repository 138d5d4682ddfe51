/*
 * Starts the back ends from the command line. The options are checked before anything is built,
 * then the demo data is loaded and the server started. With an app folder, the users and their
 * passwords are printed for signing in.
 */
import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { loadDemo } from './load-demo.ts';
import { startBackend } from './server.ts';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '4300' },
    edition: { type: 'string', default: 'sfa' },
    data: { type: 'string', default: 'demo' },
    file: { type: 'string' },
    app: { type: 'string' },
  },
});

const { edition, data, file } = values;
// Arguments arrive as plain strings; these checks also narrow them to the types `loadDemo`
// accepts.
if (edition !== 'sfa' && edition !== 'crm') throw new Error('--edition is sfa or crm');
if (data !== 'demo' && data !== 'large' && data !== 'empty') throw new Error('--data is demo, large or empty');

const app = values.app && { folder: resolve(values.app), version: edition === 'sfa' ? 'sfa-1.0.0' : '1.0.0' };
const backend = await startBackend({
  port: Number(values.port),
  data: loadDemo(edition, data),
  file,
  app: app || undefined,
});
console.log(`Back ends ready at ${backend.url}`);
if (app) {
  const width = Math.max(...backend.users.map(({ username }) => username.length));
  const users = backend.users.map(user => `  ${user.username.padEnd(width)}  ${user.password}  ${user.description}`);
  console.log(`\nOpen ${backend.url} in a browser and sign in as one of these:\n${users.join('\n')}\n`);
}
// The process exits only after closing has finished. A second identical signal is no longer caught
// and ends it at once.
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void backend.close().then(() => process.exit(0)));
}
