import { Component, computed, input } from '@angular/core';
import { IonBadge } from '@ionic/angular';
import { severityColor } from './condition';

/** A condition from 0 to 6, in the colour of its severity: `<app-condition-badge [value]="score.minor" />`. */
@Component({
  selector: 'app-condition-badge',
  imports: [IonBadge],
  template: '<ion-badge [color]="color()">{{ value() ?? 0 }}</ion-badge>',
  styles: `
    ion-badge {
      min-width: 2.25rem;
      padding-block: 0.375rem;
      font-size: var(--app-text-body);
    }
  `,
})
export class ConditionBadgeComponent {
  readonly value = input.required<number | null>();
  readonly color = computed(() => severityColor(this.value() ?? 0));
}
