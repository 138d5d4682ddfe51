import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { StepperComponent } from '../../ui/form/stepper.component';
import { NoticeComponent } from '../../ui/notice/notice.component';
import { AmountPipe } from '../../ui/pipes/amount.pipe';
import { type OrderLine, orderTotals, typedPieces } from './order-totals';

/** The products of an order with what they add up to: a table on tablets, blocks on phones. */
@Component({
  selector: 'app-order-lines',
  imports: [AmountPipe, NoticeComponent, StepperComponent, TranslatePipe],
  templateUrl: './order-lines.component.html',
  styleUrl: './order-lines.component.css',
})
export class OrderLinesComponent {
  readonly lines = input.required<OrderLine[]>();
  /** Prices of campaigns have a column, but are not known to the device. */
  readonly hasCampaign = input(false);
  readonly changed = output<Pick<OrderLine, 'uuid' | 'quantity'>>();
  readonly totals = computed(() => orderTotals(this.lines()));

  setQuantity({ uuid }: OrderLine, quantity: number): void {
    this.changed.emit({ uuid, quantity });
  }

  /** What can't be a quantity leaves the old one. */
  typeQuantity(line: OrderLine, text: string): void {
    this.setQuantity(line, typedPieces(text) ?? line.quantity);
  }
}
