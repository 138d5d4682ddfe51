import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ChartConfiguration } from 'chart.js';
import { CardComponent } from '../../ui/card/card.component';
import { ChartComponent } from './chart.component';
import { REST_COLOR } from './colors';
import type { Figure } from './figure-list.component';

/** How far a target is reached, as a ring around the percentage, with the figures behind it. Texts are keys. */
@Component({
  selector: 'app-ring-card',
  imports: [CardComponent, ChartComponent, TranslatePipe],
  template: `
    <app-card [title]="title() | translate">
      <div class="row">
        <div class="ring">
          <app-chart [config]="chart()" />
          <p>
            <span>{{ caption() | translate }}</span>
            <strong [style.color]="color()">{{ percentage() }}%</strong>
          </p>
        </div>
        <dl>
          @for (figure of figures(); track figure.label) {
            <div>
              <dt>{{ figure.label | translate }}</dt>
              <dd>{{ figure.value }}</dd>
            </div>
          }
        </dl>
      </div>
    </app-card>
  `,
  styles: `
    .row {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--app-space-4) var(--app-space-5);
      padding: var(--app-space-2) var(--app-space-4) var(--app-space-4);
    }

    .ring {
      display: grid;
      grid-template: 100% / 100%;
      flex: none;
      margin-inline: auto;
      width: 9.5rem;
      height: 9.5rem;
    }

    .ring > * {
      grid-area: 1 / 1;
    }

    p {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      margin: 0 var(--app-space-4);
      text-align: center;
    }

    span {
      padding-bottom: var(--app-space-1);
      border-bottom: 1px solid var(--app-border);
      color: var(--app-text-muted);
      font-size: var(--app-text-small);
    }

    strong {
      font-size: 1.75rem;
      font-variant-numeric: tabular-nums;
    }

    dl {
      display: flex;
      flex: 1 1 12ch;
      flex-direction: column;
      gap: var(--app-space-3);
      margin: 0;
    }

    dt {
      color: var(--app-text-muted);
      font-size: var(--app-text-small);
    }

    dd {
      margin: 0;
      font-size: min(var(--app-text-title), 9vw);
      font-weight: 600;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class RingCardComponent {
  readonly title = input.required<string>();
  readonly caption = input.required<string>();
  /** More than 100 fills the ring. */
  readonly percentage = input.required<number>();
  readonly color = input.required<string>();
  readonly figures = input.required<Figure[]>();

  private readonly share = computed(() => Math.min(this.percentage(), 100));
  readonly chart = computed<ChartConfiguration>(() => ({
    type: 'doughnut',
    data: {
      datasets: [
        { data: [this.share(), 100 - this.share()], backgroundColor: [this.color(), REST_COLOR], borderWidth: 0 },
      ],
    },
    options: { events: [], plugins: { tooltip: { enabled: false } }, ...{ cutout: '85%' } },
  }));
}
