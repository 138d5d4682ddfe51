import { installBrowser, installPackages, run } from './tools.mjs';

installPackages();
installBrowser();
const built =
  run('ng', ['build', '--no-progress']) && run('ng', ['build', '--no-progress', '--configuration', 'production,bench']);
process.exitCode = built && run('node', ['tests/bench/main.ts']) ? 0 : 1;
