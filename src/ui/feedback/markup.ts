const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

const escapeHtml = (text: string): string => text.replace(/[&<>"']/g, character => ENTITIES[character]);

/** Marks of the app's own around texts of anybody. Only `markup` makes one. */
class Markup {
  constructor(readonly html: string) {}
}

export type { Markup };

/**
 * What a question or a message says with a part of it in bold: markup`Delete <b>${name}</b>?`. Whatever is filled in is
 * shown as the text it is.
 */
export const markup = (marks: TemplateStringsArray, ...texts: (string | Markup | null | undefined)[]): Markup =>
  new Markup(
    String.raw({ raw: marks }, ...texts.map(text => (text instanceof Markup ? text.html : escapeHtml(text ?? '')))),
  );

/** Ionic shows messages as text, except where one is told otherwise by this field of its own. */
export const asMessage = (message?: string | Markup): { message?: string } =>
  message instanceof Markup ? Object.assign({ message: message.html }, { customHTMLEnabled: true }) : { message };
