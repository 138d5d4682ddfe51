import { Component, computed, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { funnelOutline } from 'ionicons/icons';

/** Opens what narrows a list or its figures, and says how many filters are set: `<app-filter-button [count]="2" (press)="choose()" />`. */
@Component({
  selector: 'app-filter-button',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <ion-button fill="outline" [class.active]="!!count() || !!chosen()" (click)="press.emit()">
      <ion-icon slot="start" [icon]="icon" aria-hidden="true" />
      {{ (text() | translate) + suffix() }}
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
      flex: none;
      max-width: 100%;
    }

    ion-button {
      margin: 0;
    }
  `,
})
export class FilterButtonComponent {
  readonly count = input<number>();
  /** A translation key. */
  readonly text = input('common.filters.label');
  /** Stands behind the text in place of the number. */
  readonly chosen = input<string>();
  readonly press = output();
  protected readonly suffix = computed(() => {
    if (this.chosen()) return `: ${this.chosen()}`;
    return this.count() === undefined ? '' : ` (${this.count()})`;
  });
  protected readonly icon = funnelOutline;
}
