import { inject, Injectable } from '@angular/core';
import { type BrowserWindow, type BrowserWindowOptions, InAppBrowser } from '../in-app-browser';
import { LinkOpener } from '../link-opener';

const load = () => import('@capgo/inappbrowser');

@Injectable()
export class WebViewBrowser extends InAppBrowser {
  private readonly links = inject(LinkOpener);

  async open(url: string, { onLoadStop, clearCache }: BrowserWindowOptions): Promise<BrowserWindow> {
    const { InAppBrowser: browser } = await load();
    const shown: { id?: string; url: string } = { url };
    const isOwn = (event: { id?: string }) => !shown.id || !event.id || event.id === shown.id;
    const opened: BrowserWindow = {
      readCookies: async () => {
        const cookies = Object.entries(await browser.getCookies({ url: shown.url }));
        return cookies.length ? [cookies.map(([name, value]) => `${name}=${value}`).join('; ')] : [];
      },
      close: async () => {
        if (clearCache) await browser.clearAllCookies();
        await browser.close({ id: shown.id });
      },
    };
    const listeners = await Promise.all([
      browser.addListener('urlChangeEvent', event => {
        if (isOwn(event)) shown.url = event.url;
      }),
      browser.addListener('browserPageLoaded', event => {
        if (isOwn(event)) onLoadStop?.(opened);
      }),
      browser.addListener('closeEvent', event => {
        if (isOwn(event)) listeners.forEach(listener => void listener.remove());
      }),
    ]);
    if (clearCache) await browser.clearAllCookies();
    const { id } = await browser.openWebView({ url, title: '' });
    shown.id = id;
    // Android knows no cache before there is a window.
    if (clearCache) await browser.clearCache({ id });
    return opened;
  }

  openExternal(url: string): Promise<void> {
    return this.links.open(url);
  }
}
