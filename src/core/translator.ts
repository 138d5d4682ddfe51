/** Texts by key in the user's language; what runs without a screen asks it too. */
export abstract class Translator {
  abstract translate(key: string, params?: Record<string, unknown>): Promise<string>;
}
