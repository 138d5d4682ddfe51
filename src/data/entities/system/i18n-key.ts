const UNDECOMPOSED: Record<string, string> = {
  æ: 'ae',
  ð: 'd',
  ø: 'o',
  þ: 'th',
  ß: 'ss',
  đ: 'd',
  ħ: 'h',
  ı: 'i',
  ĸ: 'k',
  ł: 'l',
  ŋ: 'n',
  œ: 'oe',
  ŧ: 't',
};

/** Folds only the western and central European letters: the keys of the translation files were made that way. */
const foldLetters = (text: string): string =>
  text.replace(/[\u00df-\u017f]/g, letter => UNDECOMPOSED[letter] ?? letter.normalize('NFKD'));

export const stdListItemI18nKey = (type: string, value: string): string =>
  `stdlistitems.${type.toLowerCase()}.${foldLetters(value.toLowerCase()).replace(/[^0-9a-z]/g, '')}`;
