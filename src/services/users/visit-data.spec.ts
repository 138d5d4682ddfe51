import { KeyValueStorage } from '../../platform/key-value-storage';
import { createEngine } from '../../testing/engine';
import { forgetVisitDataOfOthers } from './visit-data';

test('the next manager on a tablet does not inherit what the last one has fetched', async () => {
  const storage = (await createEngine()).get(KeyValueStorage);
  const mark = '5.sales-rep-data';
  const signIn = async (username: string) => {
    await forgetVisitDataOfOthers(storage, username);
    return storage.get(mark);
  };
  await signIn('ann');
  await storage.set(mark, 'now');
  expect([await signIn('ann'), await signIn('ben')]).toEqual(['now', null]);
});
