import { Directive, inject } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';

const LEAVE = 'ionViewWillLeave';
const ENTER = 'ionViewWillEnter';
const PROMPT = 'prompt';

const tell = (page: HTMLElement | undefined, name: string) =>
  page?.dispatchEvent(new CustomEvent(name, { detail: PROMPT }));

/** Ionic's own events come too late to be of use. Those of pages inside this one pass. */
function holdBackLate(event: Event): void {
  const { target, currentTarget, detail } = event as CustomEvent;
  if (target === currentTarget && detail !== PROMPT) event.stopImmediatePropagation();
}

/** A page loads as soon as it is made. Ionic would let it begin only once its controls are drawn, frames later. */
@Directive({ selector: 'ion-router-outlet' })
export class PromptEntryDirective {
  private current?: HTMLElement;

  constructor() {
    inject(IonRouterOutlet).stackWillChange.subscribe(({ enteringView }) => this.enter(enteringView.element));
  }

  private enter(page: HTMLElement): void {
    const left = this.current;
    if (left === page) return;
    this.current = page;
    for (const name of [LEAVE, ENTER]) page.addEventListener(name, holdBackLate, true);
    // By then the page has its inputs and its first view.
    queueMicrotask(() => {
      tell(left, LEAVE);
      tell(page, ENTER);
    });
  }
}
