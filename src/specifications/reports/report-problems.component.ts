import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { informationCircle } from 'ionicons/icons';

export interface ReportProblem {
  summary?: string;
  description?: string;
}

/** What is wrong with a report, one thing below the other. */
@Component({
  selector: 'report-problems',
  imports: [IonIcon, TranslatePipe],
  template: `
    <h2>{{ heading() | translate }}</h2>
    <ng-content />
    <ul>
      @for (problem of problems(); track $index) {
        <li>
          <ion-icon [color]="color()" [icon]="icon" aria-hidden="true" />
          <div>
            @if (problem.summary) {
              <strong>{{ problem.summary }}</strong>
            }
            <p>{{ problem.description }}</p>
          </div>
        </li>
      }
    </ul>
  `,
  styles: `
    :host {
      display: block;
      max-width: var(--app-content-width);
      margin: 0 auto;
      padding: var(--app-space-5) var(--app-space-4);
      overflow-wrap: anywhere;
    }

    h2 {
      margin: 0 0 var(--app-space-3);
      font-size: var(--app-text-heading);
      font-weight: 600;
      line-height: 1.4;
    }

    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }

    li {
      display: flex;
      gap: var(--app-space-3);
      padding-block: var(--app-space-3);
    }

    ion-icon {
      flex: none;
      font-size: 1.375rem;
    }

    p {
      margin: 0;
      line-height: 1.4;
    }
  `,
})
export class ReportProblemsComponent {
  /** Translation key. */
  readonly heading = input.required<string>();
  readonly problems = input.required<ReportProblem[]>();
  readonly color = input<'warning' | 'danger'>('warning');
  readonly icon = informationCircle;
}
