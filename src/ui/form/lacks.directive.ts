import { Directive, ElementRef, inject, input } from '@angular/core';
import { UtilityService } from '../feedback/utility.service';

const SCREENS = 'ion-modal, ion-popover, .ion-page';

/**
 * A button that is off because something is missing, and says so: `<ion-button [lacks]="!account()">`. A tap marks all
 * that is missing, leads to the first of it and tells the user; fields take part by
 * `[attr.data-missing]="!account() || null"`. In place of true it takes the key of a text that says why.
 */
@Directive({ selector: 'ion-button[lacks]', host: { '[class.lacking]': '!!lacks()' } })
export class LacksDirective {
  readonly lacks = input<boolean | string>();

  private readonly button = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly utility = inject(UtilityService);

  constructor() {
    // Before whatever the button does by itself.
    this.button.addEventListener('click', tap => this.explain(tap), { capture: true });
  }

  private explain(tap: Event): void {
    const reason = this.lacks();
    if (!reason) return;
    tap.stopImmediatePropagation();
    const screen = this.button.closest(SCREENS) ?? this.button.ownerDocument.body;
    const first = screen.querySelector('[data-missing]');
    screen.classList.add('marks-missing');
    first?.scrollIntoView({ block: 'center', behavior: 'smooth' });
    const text = typeof reason === 'string' ? reason : `common.${first ? 'completeMarked' : 'chooseFirst'}`;
    this.utility.presentI18nToast(text, 'warning', false);
  }
}
