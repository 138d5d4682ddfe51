import { openScreen } from '../../testing/screen';
import { TextsModal } from './texts.modal';

test('what was typed stays until it is stored', async () => {
  const texts = [{ code: 'P1', name: 'Wash', description: null }];
  const save = vi.fn().mockRejectedValueOnce(new Error('disk full'));
  const screen = await openScreen(TextsModal, { inputs: { title: 'preTreatments.edit', texts, save } });
  await screen.fill('Name', 'Wash well');
  await screen.tap('Save');
  expect(screen.toasts).toEqual([expect.stringContaining('Something went wrong')]);
  expect(screen.answers).toEqual([]);
  await screen.tap('Save');
  expect(save).toHaveBeenLastCalledWith([{ code: 'P1', name: 'Wash well', description: null }]);
  expect(screen.answers).toHaveLength(1);
  expect(texts[0].name).toBe('Wash');
});
