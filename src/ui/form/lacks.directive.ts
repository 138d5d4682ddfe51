import { ApplicationRef, Directive, ElementRef, inject, input } from '@angular/core';
import { UtilityService } from '../feedback/utility.service';
import { showMissing } from './show-missing';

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
  private readonly application = inject(ApplicationRef);

  constructor() {
    // Before whatever the button does by itself.
    this.button.addEventListener('click', tap => this.explain(tap), { capture: true });
  }

  private explain(tap: Event): void {
    // A tap also ends the typing in a field, and comes before anything is drawn anew.
    this.application.tick();
    const reason = this.lacks();
    if (!reason) return;
    tap.stopImmediatePropagation();
    const first = showMissing(this.button);
    const text = typeof reason === 'string' ? reason : `common.${first ? 'completeMarked' : 'chooseFirst'}`;
    this.utility.presentI18nToast(text, 'warning', false);
  }
}
