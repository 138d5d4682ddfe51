import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { type CanDeactivateFn, Router, type Routes } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { UtilityService } from '../feedback/utility.service';

/** Whatever a user does first in a form comes as one of these. */
const FIRST_TOUCHES = ['pointerdown', 'keydown', 'click', 'input'];
const QUESTION = 'message.dialog.unsavedInput';
const LEAVES_PAGE = 0;

interface Form {
  element: HTMLElement;
  hasInput(): boolean;
}

export interface FollowedInput {
  /** What is entered now is kept: only later changes are asked about. */
  isStored(): void;
}

type Place = (element: HTMLElement) => boolean;

const overlayOf = (element: HTMLElement) => element.closest('ion-modal, ion-popover');
const isOnPage: Place = element => !overlayOf(element);
/** The pages below the one in front stay in the document. */
const isInFront: Place = element =>
  isOnPage(element) && !element.closest('ion-app > ion-router-outlet > .ion-page-hidden');

/** What forms hold that is stored nowhere yet. */
@Injectable({ providedIn: 'root' })
export class UnsavedInput {
  private readonly utility = inject(UtilityService);
  private readonly forms = new Set<Form>();
  private readonly heldOutlets = new WeakSet<object>();
  private asking?: Promise<boolean>;

  follow(element: HTMLElement, entered: () => unknown, end: DestroyRef): FollowedInput {
    const read = () => JSON.stringify(entered()) ?? '';
    let before: string | undefined;
    const note = () => {
      before ??= read();
      this.holdSwipes(element);
    };
    const form = { element, hasInput: () => before !== undefined && read() !== before };
    this.forms.add(form);
    for (const touch of FIRST_TOUCHES) element.addEventListener(touch, note, { capture: true });
    end.onDestroy(() => this.forms.delete(form));
    return { isStored: () => (before = undefined) };
  }

  /** Asks the user when the dialog holds input; false when it must stay open. */
  mayClose(overlay: object): Promise<boolean> {
    return this.mayLose(element => overlayOf(element) === overlay);
  }

  /** The same for the page in front, or for everything that is open. */
  mayLeave(isEverything = false): Promise<boolean> {
    return this.mayLose(isEverything ? () => true : isInFront);
  }

  private async mayLose(place: Place): Promise<boolean> {
    if (!this.isHeld(place)) return true;
    // A second tap gets the answer to the first.
    return (this.asking ??= this.ask(place).finally(() => (this.asking = undefined)));
  }

  /** Whoever goes on is led to what could not be stored. */
  private async ask(place: Place): Promise<boolean> {
    const isGivenUp = await this.utility.confirm(QUESTION, null, true);
    if (!isGivenUp) {
      const wrong = this.heldForms(place).map(({ element }) => element.querySelector('[data-missing=wrong]'));
      wrong.find(Boolean)?.scrollIntoView({ block: 'center', behavior: 'smooth' });
    }
    return isGivenUp;
  }

  private isHeld(place: Place): boolean {
    return this.heldForms(place).length > 0;
  }

  private heldForms(place: Place): Form[] {
    return [...this.forms].filter(form => place(form.element) && form.hasInput());
  }

  /** A swipe has moved the page away before anybody can be asked: it doesn't begin. */
  private holdSwipes(element: HTMLElement): void {
    const swipes = element.closest('ion-router-outlet')?.swipeHandler;
    if (!swipes || this.heldOutlets.has(swipes)) return;
    this.heldOutlets.add(swipes);
    const { canStart } = swipes;
    swipes.canStart = () => canStart() && !this.isHeld(isInFront);
  }
}

/**
 * Asks before the input of a page is thrown away by Back or the menu. `entered` reads what the user can change; once it
 * differs from what it was when he first touched the page, he is asked. As a field of the page, or in its constructor:
 *
 *     private readonly input = askBeforeLosing(() => [this.title(), this.notes()]);
 *
 * A page that stays open after saving calls `this.input.isStored()`. Pages of `EditPageBase` do so already; dialogs name their input to `reply`.
 */
export function askBeforeLosing(entered: () => unknown): FollowedInput {
  const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
  return inject(UnsavedInput).follow(nativeElement, entered, inject(DestroyRef));
}

type BackHandler = (next: () => void) => void;

/** Ionic's dialogs and its menu answer to the Back of a device, but not to that of a browser. */
function closeInFront(): boolean {
  const answers: [priority: number, close: BackHandler][] = [];
  const register = (priority: number, close: BackHandler) => answers.push([priority, close]);
  document.dispatchEvent(new CustomEvent('ionBackButton', { detail: { register } }));
  const [first] = answers.filter(([priority]) => priority > LEAVES_PAGE).sort(([a], [b]) => b - a);
  first?.[1](() => undefined);
  return !!first;
}

/** Going forward keeps the page, going back ends it, and the menu ends all. */
const mayDeactivate: CanDeactivateFn<unknown> = () => {
  if (inject(Router).currentNavigation()?.trigger === 'popstate' && closeInFront()) return false;
  const navigation = inject(NavController);
  const named = navigation['direction'];
  const direction = named === 'auto' ? navigation['guessDirection'] : named;
  return direction === 'forward' || inject(UnsavedInput).mayLeave(direction === 'root');
};

/** Routes whose pages are not left without asking for what they hold. */
export const keepingInput = (routes: Routes): Routes =>
  routes.map(route => ({
    ...route,
    ...(route.children && { children: keepingInput(route.children) }),
    ...(route.loadComponent && { canDeactivate: [...(route.canDeactivate ?? []), mayDeactivate] }),
  }));
