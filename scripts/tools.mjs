import { spawn, spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const ROOT = fileURLToPath(new URL('..', import.meta.url));
const BINARIES = join(ROOT, 'node_modules', '.bin');

/** The installed tools first: the project brings its own Node, whatever the host has. */
const env = { ...process.env, PATH: BINARIES + delimiter + process.env.PATH };

export function run(command, args, options = {}) {
  const { status } = spawnSync(command, args, { cwd: ROOT, env, stdio: 'inherit', ...options });
  return status === 0;
}

export const start = (command, args, options = {}) =>
  spawn(command, args, { cwd: ROOT, env, stdio: 'inherit', ...options });

const changedAt = (...path) => statSync(join(ROOT, ...path), { throwIfNoEntry: false })?.mtimeMs ?? 0;

export function installPackages() {
  if (changedAt('node_modules', '.package-lock.json') >= changedAt('package-lock.json')) return;
  console.log('Installing packages…');
  if (!run('npm', ['ci', '--no-audit', '--no-fund'])) throw new Error('The packages could not be installed.');
}

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

export function findBrowser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = process.env.PATH.split(delimiter);
  return NAMES.flatMap(name => folders.map(folder => join(folder, name))).find(existsSync);
}

export function installBrowser() {
  if (findBrowser()) return;
  const isRoot = process.getuid?.() === 0;
  console.log('Installing Chromium, once…');
  const installed =
    isRoot &&
    run('apt-get', ['update', '-qq']) &&
    run('apt-get', ['install', '-y', '-qq', 'chromium'], { stdio: 'ignore' });
  if (!installed) throw new Error('The tests need Chromium: install it, or set CHROMIUM to the path of one.');
}
