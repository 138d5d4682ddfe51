import { ahead, collect, inBatches, inOrder } from './page-flow';

async function* pagesOf(...pages: number[][]) {
  yield* pages;
}

test.each([
  ['nothing', [], [[]]],
  ['small pages', [[1], [2], [3]], [[1, 2], [3]]],
  ['a page that is too long', [[1, 2, 3, 4, 5]], [[1, 2], [3, 4], [5]]],
])('%s', async (_name, pages, batches) => {
  const received: number[][] = [];
  for await (const batch of ahead(inBatches(pagesOf(...pages), 2))) received.push(batch);
  expect(received).toEqual(batches);
});

test('a page that fails reaches the caller after those before it', async () => {
  async function* failing() {
    yield [1];
    throw new Error('no network');
  }
  const pages = ahead(failing());
  expect((await pages.next()).value).toEqual([1]);
  await expect(collect(pages)).rejects.toThrow('no network');
});

test('work on several items at a time is answered in order, and one failure ends it', async () => {
  let running = 0;
  let most = 0;
  const work = async (item: number) => {
    most = Math.max(most, ++running);
    await new Promise(resolve => setTimeout(resolve, 10 - item));
    running--;
    if (item === 9) throw new Error('no network');
    return [item];
  };
  expect(await collect(inOrder([1, 2, 3, 4, 5, 6], 3, work))).toEqual([1, 2, 3, 4, 5, 6]);
  expect(most).toBe(3);
  await expect(collect(inOrder([1, 9, 2], 3, work))).rejects.toThrow('no network');
  expect(running).toBe(0);
});
