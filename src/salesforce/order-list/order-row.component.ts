/*
 * Shows one order as a block of lines: a heading, its number with the date of the last change and
 * a state label, then the total with its currency. The parent passes in the order, its state and
 * the joined names, and the row loads nothing itself. With an account name the number moves from
 * the heading to the second line, so it is shown once either way. Content placed inside the
 * element follows below these lines.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { DirectOrder } from '../../data/entities/orders';
import { AmountPipe } from '../../ui/pipes/amount.pipe';
import { DateFormatPipe } from '../../ui/pipes/date-format.pipe';
import type { ShownState } from '../../ui/state/shown-state';
import { StateLabelComponent } from '../../ui/state/state-label.component';

/** An order in a list; further lines stand inside. */
@Component({
  selector: 'app-order-row',
  imports: [AmountPipe, DateFormatPipe, StateLabelComponent, TranslatePipe],
  template: `
    <strong>{{ accountName() ?? number() }}</strong>
    <div>
      <span>
        @if (accountName()) {
          {{ number() }} ·
        }
        {{ order().updated_at | dateFormat: 'YYYY-MM-DD' : true }}
      </span>
      <app-state-label [state]="state()" />
    </div>
    <div>
      <span>{{ totalLabel() | translate }}:</span>
      <b>{{ order().price | amount }} {{ currency() ?? '' | translate }}</b>
    </div>
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      flex: 1;
      min-width: 0;
      padding-block: var(--app-space-3);
      font-size: var(--app-text-small);
      overflow-wrap: anywhere;
    }

    div {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: 2px var(--app-space-3);
    }

    strong {
      font-size: var(--app-text-body);
      font-weight: 600;
    }

    span {
      color: var(--app-text-muted);
      font-variant-numeric: tabular-nums;
    }

    b {
      font-size: var(--app-text-body);
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class OrderRowComponent {
  /**
   * Asks for just the fields the row shows, so a list can pass a joined row or a partly read
   * order.
   */
  readonly order = input.required<Pick<DirectOrder, 'id' | 'external_id' | 'price' | 'updated_at'>>();
  /** Without it the row is headed by the order's number. */
  readonly accountName = input<string | null>();
  /**
   * A translation key like totalLabel. When it is missing the template translates an empty string,
   * so the amount stands alone.
   */
  readonly currency = input<string | null>();
  /**
   * Worked out by the parent, so the row needs no knowledge of approval or sending.
   */
  readonly state = input.required<ShownState>();
  /** Translation key. */
  readonly totalLabel = input('orderList.totalOrderValue');
  /**
   * An order with id 12 and external_id A7 gives "12 (A7)", and without the external id just "12".
   * A missing id becomes an empty string, so the word "null" or "undefined" never reaches the
   * screen.
   */
  readonly number = computed(() => {
    const { id, external_id } = this.order();
    return `${id ?? ''}${external_id ? ` (${external_id})` : ''}`;
  });
}
