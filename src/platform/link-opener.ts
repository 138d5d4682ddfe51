/** Hands an address ("https:", "tel:", "mailto:" …) to whatever app the device opens it with. */
export abstract class LinkOpener {
  abstract open(url: string): Promise<void>;
}
