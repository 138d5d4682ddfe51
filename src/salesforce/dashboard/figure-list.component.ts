import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

export interface Figure {
  /** Translation key. */
  label: string;
  value: number | string;
}

/** Large numbers with what they count: `<app-figure-list [figures]="figures()" />`. */
@Component({
  selector: 'app-figure-list',
  imports: [TranslatePipe],
  template: `
    <dl>
      @for (figure of figures(); track figure.label) {
        <div>
          <dt>{{ figure.label | translate }}</dt>
          <dd>{{ figure.value }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
      container-type: inline-size;
    }

    dl {
      display: flex;
      flex-wrap: wrap;
      gap: var(--app-space-3);
      margin: 0;
    }

    div {
      display: flex;
      flex: 1 1 var(--app-figure-width, 12ch);
      flex-direction: column;
      justify-content: space-between;
      gap: var(--app-space-1);
      padding: var(--app-space-3) var(--app-space-4);
      border-radius: var(--app-radius);
      background: #fff;
    }

    dt {
      color: var(--app-text-muted);
      font-size: var(--app-text-small);
    }

    dd {
      margin: 0;
      /* Large text does not push an amount out of a narrow screen. */
      font-size: min(1.375rem, 6.5vw);
      font-weight: 700;
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }

    @container (width < 24ch) {
      dd {
        white-space: normal;
      }
    }
  `,
})
export class FigureListComponent {
  readonly figures = input.required<Figure[]>();
}
