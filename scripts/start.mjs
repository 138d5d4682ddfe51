import { once } from 'node:events';
import { existsSync, rmSync, statSync } from 'node:fs';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { installPackages, ROOT, start } from './tools.mjs';

const edition = process.argv[2] ?? 'sfa';
if (!['sfa', 'crm'].includes(edition)) {
  console.error('npm start runs the sales-force edition, npm start -- crm the CRM edition.');
  process.exit(1);
}
const port = process.env.PORT ?? '4300';
try {
  const probe = createServer().listen(Number(port), '127.0.0.1');
  await once(probe, 'listening');
  probe.close();
} catch {
  console.error(`Port ${port} can't be used, perhaps because the app runs already: PORT=4400 npm start takes another.`);
  process.exit(1);
}
installPackages();

const page = join(ROOT, 'www', 'index.html');
rmSync(page, { force: true });
console.log('Building the app…');
const builder = start('ng', ['build', '--configuration', 'development', '--watch'], {
  stdio: ['ignore', 'ignore', 'inherit'],
});
while (!existsSync(page) || !statSync(page).size) {
  if (builder.exitCode !== null) process.exit(1);
  await wait(200);
}
const server = start('node', ['backend/main.ts', '--edition', edition, '--app', 'www', '--port', port]);

const stop = () => {
  builder.kill();
  server.kill();
};
process.on('SIGINT', stop);
process.on('SIGTERM', stop);
server.on('exit', code => {
  builder.kill();
  process.exitCode = code ?? 0;
});
