import { keepPageBehindDialogs } from './front-dialog';

test('Back leaves no page behind a dialog, also one that does not answer to it', () => {
  keepPageBehindDialogs();
  const answers: number[] = [];
  const pressBack = () =>
    document.dispatchEvent(
      new CustomEvent('ionBackButton', { detail: { register: (priority: number) => answers.push(priority) } }),
    );
  pressBack();
  expect(answers).toEqual([]);
  const dialog = document.body.appendChild(document.createElement('ion-alert'));
  onTestFinished(() => dialog.remove());
  pressBack();
  expect(answers).toEqual([1]);
});
