/*
 * Turns taps and typed text on one order line into changes that it hands to the shared
 * OrderEditor, keeping no quantity or discount of its own. The handlers work out a new value with
 * the pure helpers of order-lines and pack-size and pass it through applyQuantity or
 * applyDiscount. These start from the editor's latest state of the line, because the input follows
 * only when the parent is drawn again. Colour choice and removal wait for a dialog, so they ask
 * the editor once more afterwards whether the order is still open.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { brushOutline, caretDown, close, cubeOutline } from 'ionicons/icons';
import { UtilityService } from '../../ui/feedback/utility.service';
import { Overlays } from '../../ui/overlay/overlays.service';
import { AmountPipe } from '../../ui/pipes/amount.pipe';
import { OrderEditor } from './order-editor';
import {
  discountDown,
  discountUp,
  hasWrongQuantity,
  isWithdrawn,
  lacksColor,
  type OrderLine,
  typedDiscount,
  withUserDiscount,
} from './order-lines';
import { onePackLess, onePackMore, typedQuantity } from './pack-size';
import { ProductTooltipPopover } from './product-tooltip.popover';
import { SelectColorPopup } from './select-color.popup';
import { StepperComponent } from '../../ui/form/stepper.component';

/** A product of the order, with all that can be changed of it. */
@Component({
  selector: 'app-order-line',
  imports: [AmountPipe, IonIcon, StepperComponent, TranslatePipe],
  templateUrl: './order-line.component.html',
  styleUrl: './order-line.component.css',
  host: {
    role: 'group',
    '[attr.aria-label]': 'line().product_name',
    '[attr.data-missing]': 'invalidQuantity() || lacksColor() || isDuplicate() || null',
  },
})
export class OrderLineComponent {
  readonly line = input.required<OrderLine>();
  readonly isDuplicate = input(false);
  readonly editor = inject(OrderEditor);

  readonly icons = { brushOutline, caretDown, close, cubeOutline };
  readonly invalidQuantity = computed(() => hasWrongQuantity(this.line()));
  readonly lacksColor = computed(() => lacksColor(this.line()));
  readonly showsDiscount = computed(() => this.editor.may().order_detail_product_show_discount_tarvik_sfa_app);
  /**
   * The product's flag may be a number or null, so it is made a boolean first; product and
   * permission must both agree.
   */
  readonly mayDiscount = computed(
    () => !!this.line().product_user_discount_allowed && this.editor.may().order_discount_tarvik_sfa_app,
  );
  readonly isWithdrawn = computed(() => isWithdrawn(this.line()));
  /** What the order counts is below the price of the list. */
  readonly isReduced = computed(
    () => this.showsDiscount() && (this.line().product_listprice ?? 0) > this.line().unit_price,
  );

  private readonly overlays = inject(Overlays);
  private readonly utility = inject(UtilityService);

  add(): void {
    this.applyQuantity(onePackMore(this.latest().quantity, this.latest().product_pack_size));
  }

  /**
   * With packs of 6, one step down from 6 gives 0, which applyQuantity turns into a question
   * instead of storing it.
   */
  subtract(): void {
    this.applyQuantity(onePackLess(this.latest().quantity, this.latest().product_pack_size));
  }

  /**
   * Text that is no quantity, such as "2.5", falls back to the latest quantity, so 12 stays 12 and
   * no change is sent.
   */
  onInputQuantity(text: string): void {
    this.applyQuantity(typedQuantity(text) ?? this.latest().quantity);
  }

  addPerc(): void {
    this.applyDiscount(discountUp(this.latest()));
  }

  subtractPerc(): void {
    this.applyDiscount(discountDown(this.latest()));
  }

  updatePercValue(text: string): void {
    const discount = typedDiscount(this.latest(), text);
    // A discount of 0 is a valid answer, hence the comparison with null and not a test for truth.
    if (discount !== null) this.applyDiscount(discount);
  }

  async selectColor(): Promise<void> {
    const { product_id, color_prompt_visibility } = this.line();
    if (color_prompt_visibility === 'readonly' || !this.editor.canChange()) return;
    const color = (await this.overlays.open(SelectColorPopup, { productId: product_id }))?.color;
    // The order may have changed while the popup was open, so the line and the editor's state are
    // read anew. Closing without a colour or picking the present one changes nothing.
    if (!color || color.id === this.line().product_color_id || !this.editor.isStillOpen()) return;
    this.editor.change(this.line(), { product_color_id: color.id, color_name: color.name });
    await this.editor.flush();
  }

  async removeProduct(): Promise<void> {
    if (!this.editor.canChange()) return;
    // The flag stands as long as the question is open; finally lowers it after a failure too, or
    // it would stay set.
    this.editor.asksForRemoval.set(true);
    const isConfirmed = await this.utility
      .confirmRemoval('orderDetail.message.dialog.removeProduct', 'buttons.ok')
      .finally(() => this.editor.asksForRemoval.set(false));
    if (!isConfirmed || !this.editor.isStillOpen()) return;
    try {
      await this.editor.remove(this.line());
    } catch (error) {
      await this.utility.handleError(error);
    }
  }

  showTooltip(event: Event): void {
    void this.overlays.openPopover(ProductTooltipPopover, { description: this.line().product_description }, event);
  }

  /** Until the removal is confirmed the line keeps its quantity. */
  private applyQuantity(quantity: number): void {
    if (!quantity) void this.removeProduct();
    else if (quantity !== this.latest().quantity) this.editor.change(this.line(), { quantity });
  }

  /**
   * Two taps before the next drawing see the same line(). Asking the editor lets 12 become 18 and
   * then 24 in packs of 6.
   */
  private latest(): OrderLine {
    return this.editor.latest(this.line());
  }

  private applyDiscount(discount: number): void {
    // The three percentages go into one change so that the total fits its parts: 2.5 on a rule of
    // 10 gives 12.5.
    this.editor.change(this.line(), withUserDiscount(this.latest(), discount));
  }
}
