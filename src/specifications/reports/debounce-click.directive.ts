import { DestroyRef, Directive, inject, input, output } from '@angular/core';

/** Several quick taps count as one: `<ion-button appDebounceClick (debounceClick)="generate()">`. */
@Directive({ selector: '[appDebounceClick]', host: { '(click)': 'onClick($event)' } })
export class DebounceClickDirective {
  /** Milliseconds without a further tap. */
  readonly debounceTime = input(500);
  readonly debounceClick = output<Event>();
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  onClick(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.debounceClick.emit(event), this.debounceTime());
  }
}
