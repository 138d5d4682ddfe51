import { Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular';

/** A value to read: its label above plain text. What stands inside shows in place of the text. */
@Component({
  selector: 'app-shown-value',
  imports: [IonItem],
  template: `
    <ion-item lines="none">
      <dl>
        <dt>{{ label() }}</dt>
        <dd>
          <ng-content>{{ value() ?? '' }}</ng-content>
        </dd>
      </dl>
    </ion-item>
  `,
  styleUrl: './value.css',
})
export class ShownValueComponent {
  readonly label = input.required<string>();
  readonly value = input<string | number | null>();
}
