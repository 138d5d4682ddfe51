import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { checkmarkCircle, closeCircle, ellipseOutline, playCircle } from 'ionicons/icons';
import { VisitStatus } from '../../data/entities/visits';

const STATES: Record<number, { icon: string; name: string }> = {
  [VisitStatus.PLANNED]: { icon: ellipseOutline, name: 'planned' },
  [VisitStatus.IN_PROGRESS]: { icon: playCircle, name: 'inprogress' },
  [VisitStatus.COMPLETED]: { icon: checkmarkCircle, name: 'completed' },
  [VisitStatus.CANCELED]: { icon: closeCircle, name: 'canceled' },
};

/** Planned, in progress, completed or cancelled by icon, word and colour; nothing for other states. */
@Component({
  selector: 'app-visit-status',
  imports: [IonIcon, TranslatePipe],
  template: `
    @if (state(); as state) {
      <span [class]="state.name">
        <ion-icon [icon]="state.icon" aria-hidden="true" />
        {{ 'stdlistitems.selectionvisitsstatus.' + state.name | translate }}
      </span>
    }
  `,
  styles: `
    span {
      display: inline-flex;
      align-items: center;
      gap: var(--app-space-1);
      color: var(--ion-color-warning);
      font-size: var(--app-text-small);
      font-weight: 600;
      white-space: nowrap;
    }

    .inprogress {
      color: var(--ion-color-primary);
    }

    .completed {
      color: var(--ion-color-success);
    }

    .canceled {
      color: var(--app-text-muted);
    }

    ion-icon {
      flex: none;
      font-size: 1.125rem;
    }
  `,
})
export class VisitStatusComponent {
  readonly status = input.required<number | null | undefined>();
  readonly state = computed(() => STATES[this.status() ?? 0]);
}
