import { readFileSync } from 'node:fs';
import { describe, expect, it } from 'vitest';

interface Texts {
  [key: string]: string | Texts;
}

function load(language: string): Map<string, string> {
  const texts = JSON.parse(readFileSync(`src/assets/i18n/${language}.json`, 'utf8')) as Texts;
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
