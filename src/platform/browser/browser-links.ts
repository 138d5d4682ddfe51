import { Injectable } from '@angular/core';
import { LinkOpener } from '../link-opener';

@Injectable()
export class BrowserLinks extends LinkOpener {
  async open(url: string): Promise<void> {
    window.open(url, '_blank', 'noopener');
  }
}
