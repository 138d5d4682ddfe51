import { readdirSync, readFileSync } from 'node:fs';
import { describe, expect, it } from 'vitest';

const FOLDER = 'src/assets/i18n/';

interface Texts {
  [key: string]: string | Texts;
}

function load(language: string): Map<string, string> {
  const texts = JSON.parse(readFileSync(`${FOLDER}${language}.json`, 'utf8')) as Texts;
  return new Map(flatten(texts));
}

function flatten(texts: Texts, prefix = ''): [string, string][] {
  return Object.entries(texts).flatMap(([key, value]): [string, string][] =>
    typeof value === 'string' ? [[prefix + key, value]] : flatten(value, `${prefix}${key}.`),
  );
}

function placeholders(text = ''): string {
  return [...text.matchAll(/{{\s*(\w+)\s*}}/g)]
    .map(match => match[1])
    .sort()
    .join();
}

describe('translations', () => {
  const english = load('en');

  it.each(readdirSync(FOLDER))('%s names no group twice: the first would be lost', file => {
    const text = readFileSync(FOLDER + file, 'utf8');
    expect(JSON.stringify(JSON.parse(text), null, 2)).toBe(text.trim());
  });

  it.each(['nl', 'de', 'fr', 'pt-BR', 'zh-cn', 'Thai', 'vn'])('%s has the English keys and placeholders', language => {
    const texts = load(language);
    const keys = [...english.keys()];
    expect({
      missing: keys.filter(key => !texts.get(key)?.trim()),
      unknown: [...texts.keys()].filter(key => !english.has(key)),
      placeholders: keys.filter(
        key => texts.has(key) && placeholders(texts.get(key)) !== placeholders(english.get(key)),
      ),
    }).toEqual({ missing: [], unknown: [], placeholders: [] });
  });
});
