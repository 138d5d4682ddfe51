import { inject, Injectable } from '@angular/core';
import { type BrowserWindow, type BrowserWindowOptions, InAppBrowser } from '../in-app-browser';
import { LinkOpener } from '../link-opener';

const load = () => import('@capgo/inappbrowser');

@Injectable()
export class WebViewBrowser extends InAppBrowser {
  private readonly links = inject(LinkOpener);

  async open(url: string, { onLoadStop, clearCache }: BrowserWindowOptions): Promise<BrowserWindow> {
    const { InAppBrowser: browser } = await load();
    let id: string | undefined;
    let address = url;
    const isOwn = (event: { id?: string }) => !id || !event.id || event.id === id;
    const opened: BrowserWindow = {
      readCookies: async () => {
        const cookies = Object.entries(await browser.getCookies({ url: address }));
        return cookies.length ? [cookies.map(([name, value]) => `${name}=${value}`).join('; ')] : [];
      },
      close: () => browser.close({ id }),
    };
    const listeners = await Promise.all([
      browser.addListener('urlChangeEvent', event => {
        if (isOwn(event)) address = event.url;
      }),
      browser.addListener('browserPageLoaded', event => {
        if (isOwn(event)) onLoadStop?.(opened);
      }),
      browser.addListener('closeEvent', event => {
        if (isOwn(event)) listeners.forEach(listener => void listener.remove());
      }),
    ]);
    if (clearCache) await browser.clearAllCookies();
    ({ id } = await browser.openWebView({ url, title: '' }));
    // Android knows no cache before there is a window.
    if (clearCache) await browser.clearCache({ id });
    return opened;
  }

  openExternal(url: string): Promise<void> {
    return this.links.open(url);
  }
}
