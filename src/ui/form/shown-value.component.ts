import { Component, input } from '@angular/core';

/** A value to read: its label above plain text. What stands inside shows in place of the text. */
@Component({
  selector: 'app-shown-value',
  template: `
    <dl>
      <dt>{{ label() }}</dt>
      <dd>
        <ng-content>{{ value() ?? '' }}</ng-content>
      </dd>
    </dl>
  `,
  // Lies like Ionic's rows, which take much longer to draw: pages show dozens of these.
  styles: `
    :host {
      display: block;
      padding-inline: var(--app-space-4);
      background: var(--ion-item-background);
    }
  `,
  styleUrl: './value.css',
})
export class ShownValueComponent {
  readonly label = input.required<string>();
  readonly value = input<string | number | null>();
}
