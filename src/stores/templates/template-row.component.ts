import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { VisitPlanTemplate } from '../../data/entities/visits';
import { WEEKDAYS } from './weekdays';

/** A template in a list: its name, the days that have stores, and how many stores there are. */
@Component({
  selector: 'app-template-row',
  imports: [TranslatePipe],
  template: `
    <strong>{{ template().name }}</strong>
    <dl>
      <dt>{{ 'templateList.days' | translate }}</dt>
      <dd>
        @for (day of days(); track day.value) {
          <span>{{ day.text | translate }}</span>
        }
      </dd>
      <dt>{{ 'templateList.stores' | translate }}</dt>
      <dd>{{ template().store_amount }}</dd>
    </dl>
  `,
  styles: `
    :host {
      flex: 1;
      min-width: 0;
      padding-block: var(--app-space-3);
      overflow-wrap: anywhere;
    }

    dl {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      gap: 2px var(--app-space-3);
      margin: var(--app-space-1) 0 0;
      font-size: var(--app-text-small);
    }

    dt {
      color: var(--app-text-muted);
    }

    dd {
      display: flex;
      flex-wrap: wrap;
      gap: var(--app-space-2);
      margin: 0;
    }
  `,
})
export class TemplateRowComponent {
  readonly template = input.required<VisitPlanTemplate>();
  protected readonly days = computed(() => {
    const days = this.template().working_days;
    return WEEKDAYS.filter(({ value }) => days.includes(value));
  });
}
