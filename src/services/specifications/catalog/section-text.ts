const HYPHEN = '- ';

/** The catalogue marks some texts as items of a list. */
export const withoutHyphen = <T extends string | null | undefined>(text: T): T | string =>
  text?.startsWith(HYPHEN) ? text.slice(HYPHEN.length) : text;

export function textOfHtml(html: string | null | undefined): string {
  if (!html) return '';
  return new DOMParser().parseFromString(html, 'text/html').documentElement.textContent ?? '';
}
