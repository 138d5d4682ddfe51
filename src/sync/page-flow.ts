export async function collect<T>(pages: AsyncGenerator<T[]>): Promise<T[]> {
  const rows: T[] = [];
  for await (const page of pages) for (const row of page) rows.push(row);
  return rows;
}

/** Gathers pages of any size; there is always at least one batch, an empty one when nothing came. */
export async function* inBatches<T>(pages: AsyncGenerator<T[]>, size: number): AsyncGenerator<T[]> {
  let batch: T[] = [];
  for await (const page of pages) {
    for (const row of page) batch.push(row);
    while (batch.length > size) {
      yield batch.slice(0, size);
      batch = batch.slice(size);
    }
  }
  yield batch;
}

/** Reads the next value while the caller works on the last one. */
export async function* ahead<T>(source: AsyncGenerator<T>): AsyncGenerator<T> {
  for (let next = source.next(); ;) {
    const { done, value } = await next;
    if (done) return;
    next = source.next();
    // Its failure is thrown when its turn comes; nobody comes for it when the caller has failed before.
    next.catch(() => undefined);
    yield value;
  }
}

/** Works on several items at a time and hands the results on in order. After a failure it waits for what still runs. */
export async function* inOrder<T, R>(
  items: Iterable<T> | AsyncIterable<T>,
  atATime: number,
  work: (item: T) => Promise<R>,
): AsyncGenerator<R> {
  const running: Promise<R>[] = [];
  try {
    for await (const item of items) {
      const result = work(item);
      result.catch(() => undefined);
      running.push(result);
      if (running.length === atATime) yield await running.shift()!;
    }
    while (running.length) yield await running.shift()!;
  } finally {
    await Promise.allSettled(running);
  }
}
