import { keepPageBehindDialogs } from './front-dialog';

const STAYS_ON_PAGE = 1;

test('Back leaves no page behind a dialog, also one that does not answer to it', () => {
  keepPageBehindDialogs();
  const answers: number[] = [];
  const pressBack = () =>
    document.dispatchEvent(
      new CustomEvent('ionBackButton', { detail: { register: (priority: number) => answers.push(priority) } }),
    );
  pressBack();
  // Pages of other tests may answer, too.
  expect(answers).not.toContain(STAYS_ON_PAGE);
  const dialog = document.body.appendChild(document.createElement('ion-alert'));
  onTestFinished(() => dialog.remove());
  pressBack();
  expect(answers).toContain(STAYS_ON_PAGE);
});
