import { registerLocaleData } from '@angular/common';
import { setDateLocale } from '../ui/pipes/date-locale';

interface LocaleSource {
  id: string;
  screen(): Promise<{ default: unknown }>;
  dates(): Promise<{ default: ILocale }>;
}

/** By language code; a language's data is loaded when a user first needs it. */
export const localeConfig: Record<string, LocaleSource> = {
  en: { id: 'en-US', screen: () => import('@angular/common/locales/en'), dates: () => import('dayjs/locale/en') },
  nl: { id: 'nl-NL', screen: () => import('@angular/common/locales/nl'), dates: () => import('dayjs/locale/nl') },
  de: { id: 'de-DE', screen: () => import('@angular/common/locales/de'), dates: () => import('dayjs/locale/de') },
  fr: { id: 'fr-FR', screen: () => import('@angular/common/locales/fr'), dates: () => import('dayjs/locale/fr') },
  'pt-BR': { id: 'pt', screen: () => import('@angular/common/locales/pt'), dates: () => import('dayjs/locale/pt-br') },
  'zh-cn': { id: 'cn', screen: () => import('@angular/common/locales/zh'), dates: () => import('dayjs/locale/zh-cn') },
  Thai: { id: 'th', screen: () => import('@angular/common/locales/th'), dates: () => import('dayjs/locale/th') },
  vn: { id: 'vi', screen: () => import('@angular/common/locales/vi'), dates: () => import('dayjs/locale/vi') },
};

/** Shows dates and numbers as the language writes them; gives the id under which the locale is registered. */
export async function useLocale(languageCode: string): Promise<string> {
  const { id, screen, dates } = localeConfig[languageCode] ?? localeConfig['en'];
  const [screenData, dateData] = await Promise.all([screen(), dates()]);
  registerLocaleData(screenData.default, id);
  setDateLocale(id, dateData.default);
  globalThis.document?.documentElement.setAttribute('lang', dateData.default.name);
  return id;
}
