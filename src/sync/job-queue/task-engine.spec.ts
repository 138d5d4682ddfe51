import { TaskEngine } from './task-engine';

interface Task {
  name: string;
  priority: number;
}

const TWO_MINUTES = 120_000;
const task = (name: string, priority = 100): Task => ({ name, priority });

function setUp({ failing = [] as string[] } = {}) {
  const state = { online: true, runs: [] as string[], ids: new Map<string, string>() };
  const engine = new TaskEngine<Task>({
    work: async ({ name }) => {
      state.runs.push(name);
      await new Promise(resolve => setTimeout(resolve, name.startsWith('slow') ? 20_000 : 10));
      if (failing.includes(name)) throw new Error(name);
    },
    priority: ({ priority }) => priority,
    precondition: () => state.online,
    accepted: ({ name }, id) => state.ids.set(name, id),
  });
  return { engine, state };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('one at a time, the urgent before the others, equal ones as they came', async () => {
  const { engine, state } = setUp();
  [task('running'), task('a'), task('b'), task('urgent', 1000)].forEach(each => engine.push(each));
  await vi.advanceTimersByTimeAsync(9);
  expect(state.runs).toEqual(['running']);
  await vi.advanceTimersByTimeAsync(100);
  expect(state.runs).toEqual(['running', 'urgent', 'a', 'b']);
});

test('a failed task tries again every two minutes until it is cancelled', async () => {
  const { engine, state } = setUp({ failing: ['stubborn', 'cancelled'] });
  engine.push(task('stubborn'));
  engine.push(task('cancelled'));
  await vi.advanceTimersByTimeAsync(100);
  engine.cancel(state.ids.get('cancelled')!);
  await vi.advanceTimersByTimeAsync(TWO_MINUTES - 200);
  expect(state.runs).toEqual(['stubborn', 'cancelled']);
  await vi.advanceTimersByTimeAsync(10 * TWO_MINUTES);
  expect(state.runs.filter(name => name === 'stubborn')).toHaveLength(11);
  expect(state.runs.filter(name => name === 'cancelled')).toHaveLength(1);
});

test('what takes long to fail lets new tasks go first', async () => {
  const { engine, state } = setUp({ failing: ['slow photo 1', 'slow photo 2', 'visit'] });
  ['slow photo 1', 'slow photo 2', 'visit'].forEach(name => engine.push(task(name)));
  await vi.advanceTimersByTimeAsync(41_000);
  state.runs.length = 0;
  engine.retryNow();
  engine.push(task('order'));
  await vi.advanceTimersByTimeAsync(41_000);
  expect(state.runs).toEqual(['slow photo 1', 'visit', 'order', 'slow photo 2']);
});

test('what goes on failing while others succeed waits longer, until it is wanted at once', async () => {
  const { engine, state } = setUp({ failing: ['photo'] });
  engine.push(task('photo'));
  await vi.advanceTimersByTimeAsync(100);
  for (let order = 0; order < 9; order++) {
    engine.callBack();
    await vi.advanceTimersByTimeAsync(100);
  }
  expect(state.runs).toHaveLength(4);
  await vi.advanceTimersByTimeAsync(9 * 60_000);
  expect(state.runs).toHaveLength(4);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(state.runs).toHaveLength(5);
  engine.retryNow();
  await vi.advanceTimersByTimeAsync(2 * 60_000 + 100);
  expect(state.runs).toHaveLength(7);
});

test('offline nothing is taken; it looks again after two minutes, or at once when resumed', async () => {
  const { engine, state } = setUp();
  state.online = false;
  engine.push(task('a'));
  state.online = true;
  await vi.advanceTimersByTimeAsync(TWO_MINUTES - 1);
  expect(state.runs).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(state.runs).toEqual(['a']);
  await vi.advanceTimersByTimeAsync(10);

  engine.pause();
  engine.push(task('b'));
  await vi.advanceTimersByTimeAsync(2 * TWO_MINUTES);
  expect(state.runs).toEqual(['a']);
  engine.resume();
  expect(state.runs).toEqual(['a', 'b']);
});

test('destroying it waits for the running task and drops the others', async () => {
  const { engine, state } = setUp({ failing: ['running'] });
  engine.push(task('running'));
  engine.push(task('waiting'));
  const destroyed = vi.fn();
  void engine.destroy().then(destroyed);
  await vi.advanceTimersByTimeAsync(9);
  expect(destroyed).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(10 * TWO_MINUTES);
  expect(destroyed).toHaveBeenCalled();
  expect(state.runs).toEqual(['running']);
});
