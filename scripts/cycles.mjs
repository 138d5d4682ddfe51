import { existsSync, globSync, readFileSync } from 'node:fs';
import { dirname, join, normalize } from 'node:path';

/** Files that import each other in a circle break as soon as one needs the other while it loads. Types do no harm. */
const IMPORT = /^(?:import|export)\s+(?!type\b)[^;]*?from\s+'(\.[^']+)'/gm;

const resolve = (from, path) => {
  const base = normalize(join(dirname(from), path));
  return [`${base}.ts`, `${base}/index.ts`, base].find(file => existsSync(file) && file.endsWith('.ts'));
};

const onlyTypes = text =>
  /^(?:import|export)\s*\{[^}]*\}/.test(text) && !/[{,]\s*(?!type\b)\w/.test(text.match(/\{[^}]*\}/)[0]);

const imports = new Map(
  globSync('{src,backend,tests}/**/*.ts').map(file => {
    const found = [...readFileSync(file, 'utf8').matchAll(IMPORT)].filter(([text]) => !onlyTypes(text));
    return [file, found.map(([, path]) => resolve(file, path)).filter(Boolean)];
  }),
);

const done = new Set();
const circles = [];

function walk(file, path) {
  const start = path.indexOf(file);
  if (start >= 0) circles.push([...path.slice(start), file]);
  if (start >= 0 || done.has(file)) return;
  for (const next of imports.get(file) ?? []) walk(next, [...path, file]);
  done.add(file);
}

for (const file of imports.keys()) walk(file, []);
for (const circle of circles) console.error(`Imports run in a circle: ${circle.join(' → ')}`);
process.exitCode = circles.length ? 1 : 0;
