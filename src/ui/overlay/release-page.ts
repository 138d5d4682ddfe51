const DIALOGS = ['ion-modal', 'ion-alert', 'ion-popover', 'ion-action-sheet', 'ion-loading'];
const CLOSED = ['Modal', 'Alert', 'Popover', 'ActionSheet', 'Loading'].map(kind => `ion${kind}DidDismiss`);

/**
 * Ionic hides the page from screen readers while a dialog is open. Of two that close at the same time each leaves it
 * to the other to show the page again, so whoever is the last does it here.
 */
export function releasePageAfterDialogs(): void {
  const release = () => {
    if (document.querySelector(`:is(${DIALOGS.join()}):not(.overlay-hidden)`)) return;
    document.querySelector('ion-app ion-router-outlet')?.removeAttribute('aria-hidden');
    document.body.classList.remove('backdrop-no-scroll');
  };
  // The dialog is still in the document when it says so.
  for (const name of CLOSED) document.addEventListener(name, () => setTimeout(release));
}
