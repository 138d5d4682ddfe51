/**
 * Declares the calls for the status bar and the splash screen, which subclasses carry out.
 */
export abstract class SystemBars {
  abstract styleStatusBar(color: string): Promise<void>;
  abstract showSplash(): Promise<void>;
  abstract hideSplash(): Promise<void>;
}
