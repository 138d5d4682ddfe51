export interface Language {
  /** Also the name of the translation file. */
  code: string;
  /** Native name. */
  description: string;
  /** English name. */
  i18nDescription: string;
}

/** By the id that the back end gives a language (a user's `language_id`). */
export const LanguageList: Readonly<Record<number, Language>> = {
  80001: { code: 'en', description: 'English', i18nDescription: 'English' },
  80002: { code: 'zh-cn', description: '普通话', i18nDescription: 'Mandarin' },
  80004: { code: 'Thai', description: 'ภาษาไทย', i18nDescription: 'Thai' },
  80005: { code: 'vn', description: 'Tiếng Việt', i18nDescription: 'Vietnamese' },
  80006: { code: 'nl', description: 'Nederlands', i18nDescription: 'Dutch' },
  80009: { code: 'de', description: 'Deutsch', i18nDescription: 'German' },
  80010: { code: 'fr', description: 'Français', i18nDescription: 'French' },
  80028: { code: 'pt-BR', description: 'Português (Brasil)', i18nDescription: 'Portuguese (Brazil)' },
};
