import { inject, Injectable } from '@angular/core';
import { type BrowserWindow, type BrowserWindowOptions, InAppBrowser } from '../in-app-browser';
import { LinkOpener } from '../link-opener';

/** The page in the popup, which only pages of our own origin let us see. */
function readPage(popup: Window): Document | null {
  try {
    return popup.document;
  } catch {
    return null;
  }
}

/** Else the one who signed in last would be signed in again. */
function forgetCookies(): void {
  for (const pair of document.cookie.split('; ')) document.cookie = `${pair.split('=')[0]}=; Max-Age=0; Path=/`;
}

const isLoaded = (page: Document | null) => page?.readyState === 'complete' && page.URL !== 'about:blank';

@Injectable()
export class PopupBrowser extends InAppBrowser {
  private readonly links = inject(LinkOpener);

  async open(url: string, { onLoadStop, clearCache }: BrowserWindowOptions): Promise<BrowserWindow> {
    if (clearCache) forgetCookies();
    const popup = window.open(url, '_blank', 'popup,width=600,height=700');
    if (!popup) throw new Error('The browser does not allow this page to open a window');
    const opened: BrowserWindow = {
      readCookies: async () => {
        const page = readPage(popup);
        return page ? [page.cookie] : [];
      },
      close: async () => {
        if (clearCache) forgetCookies();
        popup.close();
      },
    };
    if (onLoadStop) this.followPages(popup, () => onLoadStop(opened));
    return opened;
  }

  openExternal(url: string): Promise<void> {
    return this.links.open(url);
  }

  /** Asks again and again: the popup's own load event is lost when it moves to another page. */
  private followPages(popup: Window, onLoadStop: () => void): void {
    let seen: Document | null = null;
    const timer = setInterval(() => {
      if (popup.closed) return clearInterval(timer);
      const page = readPage(popup);
      if (page === seen || !isLoaded(page)) return;
      seen = page;
      onLoadStop();
    }, 200);
  }
}
