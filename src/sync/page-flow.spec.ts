import { ahead, collect, inBatches } from './page-flow';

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
