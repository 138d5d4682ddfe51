import { inject, Injectable } from '@angular/core';
import { LinkOpener } from './link-opener';

export const phoneLink = (phoneNumber: string) =>
  `tel:${phoneNumber.replace(/[^\d+*#,;]/g, '').replaceAll('#', '%23')}`;

@Injectable()
export class PhoneDialler {
  private readonly links = inject(LinkOpener);

  call(phoneNumber: string): Promise<void> {
    return this.links.open(phoneLink(phoneNumber));
  }
}
