import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';

/** Every text that the source names must be there in English, and every other language must have what English has. */
const FOLDER = 'src/assets/i18n';
/** What is handed to a translation. */
const TRANSLATED = /'([\w.-]+)'\s*\|\s*translate|\b(?:presentI18n\w+|translate|instant)\(\s*'([\w.-]+)'/g;
/** In screens also every other name whose first part is a section of the texts. Its end may be put in later. */
const SCREENS = /^src.(app|ui|visits|crm|stores|salesforce|specifications)\b/;
const NAMED = /['`]([a-zA-Z][\w-]*(?:\.[\w-]+)+)(?:['`]|(\.?)\$\{)/g;
/** `title="contacts.label"`: double quotes around a text; those of a binding hold code. */
const ATTRIBUTES = /\s[a-zA-Z][\w-]*="([a-zA-Z][\w-]*(?:\.[\w-]+)+)"/g;
const COMMENTS_AND_STORAGE = /\/\*.*?\*\/|\/\/ [^\n]*|<!--.*?-->|userKey\([^)]*\)/gs;

const named = source => [...source.matchAll(NAMED), ...source.matchAll(ATTRIBUTES)];

const texts = new Map(
  globSync(`${FOLDER}/*.json`).map(file => [basename(file, '.json'), JSON.parse(readFileSync(file, 'utf8'))]),
);

function* leaves(node, path = '') {
  if (typeof node === 'string') yield path.slice(1);
  else for (const [name, child] of Object.entries(node)) yield* leaves(child, `${path}.${name}`);
}

const english = [...leaves(texts.get('en'))];
const known = new Set(english);
const sections = new Set(Object.keys(texts.get('en')));
const problems = new Set();

for (const file of globSync('src/**/*.{ts,html}').filter(name => !/\.spec\.ts$|testing/.test(name))) {
  const source = readFileSync(file, 'utf8').replace(COMMENTS_AND_STORAGE, '');
  const missing = [...source.matchAll(TRANSLATED)]
    .map(([, piped, passed]) => piped ?? passed)
    .filter(key => !known.has(key));
  for (const [, key, point = '.'] of SCREENS.test(file) ? named(source) : []) {
    const exists = known.has(key) || english.some(name => name.startsWith(key + point));
    if (sections.has(key.split('.')[0]) && !exists) missing.push(key);
  }
  for (const key of missing) problems.add(`${file}: English has no text "${key}"`);
}
for (const [language, tree] of texts) {
  const there = new Set(leaves(tree));
  for (const key of english) if (!there.has(key)) problems.add(`${language}.json lacks "${key}"`);
  for (const key of there) if (!known.has(key)) problems.add(`${language}.json has "${key}", English has not`);
}

for (const problem of problems) console.error(problem);
process.exitCode = problems.size ? 1 : 0;
