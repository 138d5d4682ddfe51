import { booleanAttribute, Component, input } from '@angular/core';

/** The content of a page: its cards one below the other, in line with the bars. `wide` suits pages of many fields. */
@Component({
  selector: 'app-page-column',
  template: '<ng-content />',
  host: { '[class.wide]': 'wide()' },
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--app-space-4);
      max-width: var(--app-content-width);
      margin: 0 auto;
      padding: var(--app-space-3) var(--app-edge);
    }
  `,
})
export class PageColumnComponent {
  readonly wide = input(false, { transform: booleanAttribute });
}
