export interface BrowserWindow {
  /** The cookies of the page shown, as one text "a=1; b=2" in a list; an empty list when they cannot be read. */
  readCookies(): Promise<string[]>;
  close(): Promise<void>;
}

export interface BrowserWindowOptions {
  /** Called each time a page has finished loading. */
  onLoadStop?(window: BrowserWindow): void;
  clearCache?: boolean;
}

export abstract class InAppBrowser {
  abstract open(url: string, options: BrowserWindowOptions): Promise<BrowserWindow>;
  /** Hands the address to the system's own browser. */
  abstract openExternal(url: string): Promise<void>;
}
