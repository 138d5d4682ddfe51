import { inject, Injectable } from '@angular/core';
import { LinkOpener } from './link-opener';

export const emailLink = (recipient: string) => `mailto:${encodeURIComponent(recipient.trim()).replaceAll('%40', '@')}`;

@Injectable()
export class EmailComposer {
  private readonly links = inject(LinkOpener);

  /** Opens a new message to this recipient. */
  compose(recipient: string): Promise<void> {
    return this.links.open(emailLink(recipient));
  }
}
