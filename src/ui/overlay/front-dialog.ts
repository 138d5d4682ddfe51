const KINDS = ['Modal', 'Alert', 'Popover', 'ActionSheet', 'Loading'];
const OPEN = ':is(ion-modal, ion-alert, ion-popover, ion-action-sheet, ion-loading):not(.overlay-hidden)';

/**
 * Leaves screen readers the dialog in front only. Ionic hides the page from them, but not the dialogs between, and of two
 * that close at the same time each leaves it to the other to show the page again.
 */
export function showFrontToScreenReaders(): void {
  const update = () => {
    const dialogs = [...document.querySelectorAll<HTMLElement>(OPEN)];
    dialogs.sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex));
    const front = dialogs.pop();
    for (const dialog of dialogs) dialog.setAttribute('aria-hidden', 'true');
    if (front) {
      front.removeAttribute('aria-hidden');
    } else {
      document.querySelector('ion-app ion-router-outlet')?.removeAttribute('aria-hidden');
      document.body.classList.remove('backdrop-no-scroll');
    }
  };
  for (const kind of KINDS) {
    document.addEventListener(`ion${kind}DidPresent`, update);
    // The dialog is still in the document when it says so.
    document.addEventListener(`ion${kind}DidDismiss`, () => setTimeout(update));
  }
}

/** Less urgent than closing a dialog or the menu, more than leaving the page. */
const STAYS_ON_PAGE = 1;

/** Back leaves no page behind a dialog that only its own buttons, or the end of the work it tells of, may close. */
export function keepPageBehindDialogs(): void {
  document.addEventListener('ionBackButton', event => {
    const { register } = (event as CustomEvent<{ register(priority: number, answer: () => void): void }>).detail;
    if (document.querySelector(OPEN)) register(STAYS_ON_PAGE, () => undefined);
  });
}
