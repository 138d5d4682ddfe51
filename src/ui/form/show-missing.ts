const SCREENS = 'ion-modal, ion-popover, .ion-page';

/** The page or dialog that an element stands in. */
export const screenOf = (element: HTMLElement): Element => element.closest(SCREENS) ?? element.ownerDocument.body;

/** Marks what is missing on the screen of an element and leads to the first of it. */
export function showMissing(element: HTMLElement): Element | null {
  const screen = screenOf(element);
  const first = screen.querySelector('[data-missing]');
  screen.classList.add('marks-missing');
  first?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  return first;
}
