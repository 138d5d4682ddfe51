/*
 * Shows a product's description as plain text in a popover, where white-space: pre-line keeps the
 * line breaks of the text.
 */
import { Component, input } from '@angular/core';
import { reply } from '../../ui/overlay/reply';

/** What a product is, beside its name. */
@Component({
  selector: 'product-tooltip',
  template: '<p>{{ description() }}</p>',
  styles: `
    p {
      margin: 0;
      padding: var(--app-space-4);
      white-space: pre-line;
    }
  `,
})
export class ProductTooltipPopover {
  readonly description = input<string | null>();
  readonly reply = reply();
}
