/*
 * Checks the refresh controller on a page that the test moves by hand. `page()` mounts a
 * controller over a made-up activity, a session and a queue in place of animations; a test changes
 * the flags, calls `refresh` to have them noticed, and calls `settle` to run what was queued. The
 * table covers work that was put off, by the order in which names are logged. The tests after it
 * cover loads, their states and their notices.
 */
import { expect, test, vi } from 'vitest';
import { RefreshState } from '../../components/list/RefreshState';
import { cancelled } from '../../net/cancelled';
import { createRefreshController } from './createRefreshController';
import { noticeHeight } from './noticeHeight';

const { Idle, HeaderRefreshing, NoMoreData } = RefreshState;

/** A page whose animations end, and which comes back into use, when the test says so. */
function page() {
  // The activity reads these flags at each call, so a change counts at once for new requests. Work
  // that already waits goes on only after `refresh`, because `subscribe` below never reports
  // anything.
  const state = { isFree: true, hasEnded: false };
  const platform = { slbUse: { slbUrl: 'http://mp', sessionId: 'one' } };
  let waiting: (() => void)[] = [];
  const controller = createRefreshController(
    {
      subscribe: () => () => undefined,
      valid: () => state.isFree && !state.hasEnded,
      canInteract: () => state.isFree,
      terminal: () => state.hasEnded,
    },
    platform,
    (work) => {
      waiting.push(work);
      return () => {
        waiting = waiting.filter((other) => other !== work);
      };
    },
  );
  const settle = () => {
    // The queue is emptied before its work runs, so whatever that work puts off waits for the next
    // `settle`.
    const ready = waiting;
    waiting = [];
    for (const work of ready) work();
  };
  controller.mount();
  return { controller, platform, state, settle };
}

/**
 * Each call gives a new object, and the controller tells lists apart by identity: two calls under
 * one name are two different lists.
 */
const list = (isNoMoreData = false) => ({
  isNoMoreData,
  reload: async () => undefined,
  loadMore: async () => undefined,
});

type Page = ReturnType<typeof page>;

// `job(name)` only makes a function that logs the name when it is called. The last string of each
// case is the whole log, joined by blanks, so it checks the order as well as what never ran.
test.each<[string, (page: Page, job: (name: string) => () => void) => void, string]>([
  [
    'starts once nothing moves',
    ({ controller, settle }, job) => {
      controller.defer('a', 'key', list(), job('first'));
      job('before')();
      settle();
    },
    'before first',
  ],
  [
    'gives way to another one under its key',
    ({ controller, settle }, job) => {
      const store = list();
      controller.defer('a', 'key', store, job('first'));
      // The same key cancels the first job and takes its work out of the queue, so only the second
      // is left to run.
      controller.defer('a', 'key', store, job('second'));
      settle();
    },
    'second',
  ],
  [
    'is out of date after a change of what its list is asked by',
    ({ controller, settle }, job) => {
      const store = list();
      controller.defer('a', 'key', store, job('first'));
      // The job was put off at revision 0. The change raises that to 1 and runs at once, so the
      // job is dropped before `settle` could start it.
      controller.mutate('a', store, 0, job('change'));
      settle();
    },
    'change',
  ],
  [
    'waits for its page to come back',
    ({ controller, state, settle }, job) => {
      controller.defer('a', 'key', list(), job('first'));
      state.isFree = false;
      // The queued work runs here but finds the page out of use, so the job stays. `refresh`
      // queues it again, and only the second `settle` starts it.
      settle();
      job('away')();
      state.isFree = true;
      controller.refresh();
      settle();
    },
    'away first',
  ],
  [
    'ends with its page',
    ({ controller, state, settle }, job) => {
      controller.defer('a', 'key', list(), job('first'));
      state.hasEnded = true;
      // This retires the controller for good, which cancels the first job; the second is then not
      // even accepted.
      controller.refresh();
      settle();
      controller.defer('a', 'other', list(), job('second'));
    },
    '',
  ],
  [
    'isn’t taken for another list’s',
    ({ controller, settle }, job) => {
      controller.defer('a', 'key', list(), job('first'));
      // The name 'a' belongs to the first list by now. Both this job and the change below come
      // with other lists, so they are turned away and the first job remains.
      controller.defer('a', 'other', list(), job('strange'));
      if (!controller.mutate('a', list(), 0, job('change'))) job('refused')();
      settle();
    },
    'refused first',
  ],
  [
    'changes nothing of a tab that was left',
    ({ controller }, job) => {
      // The change below is meant for tab 0, which is no longer shown, so it is refused before it
      // runs.
      controller.setTab(1);
      if (!controller.mutate('a', list(), 0, job('change'))) job('refused')();
    },
    'refused',
  ],
])('work that was put off %s', (_case, steps, done) => {
  const log: string[] = [];
  steps(page(), (name) => () => log.push(name));
  expect(log.join(' ')).toBe(done);
});

test('of two loads of a list the newer one counts, and the list says when it has all', async () => {
  const { controller } = page();
  const store = list(true);
  const states: RefreshState[] = [];
  const setState = (state: RefreshState) => states.push(state);
  // This load never ends by itself. The second run cancels it, which sets Idle and resolves its
  // promise; otherwise `await endless` would hang.
  const endless = controller.run('a', store, 'header', () => new Promise(() => {}), { setState });
  await controller.run('a', store, 'header', async () => undefined, { setState });
  await endless;
  expect(states).toEqual([HeaderRefreshing, Idle, HeaderRefreshing, NoMoreData]);
});

test('what was loaded for a session that is no more is loaded again, once', async () => {
  const { controller, platform } = page();
  const load = vi.fn(async () => {
    // Each load leaves another session behind: 'one' becomes 'after 1', then 'after 2'. The first
    // change causes a second load, but that one is the last, so the second change causes no third.
    platform.slbUse = { ...platform.slbUse, sessionId: `after ${load.mock.calls.length}` };
  });
  await controller.run('a', list(), 'header', load);
  expect(load).toHaveBeenCalledTimes(2);
});

test('a load that ends while its page is away is told when that comes back', async () => {
  const { controller, state } = page();
  const states: RefreshState[] = [];
  const setState = (next: RefreshState) => states.push(next);
  const load = async () => {
    state.isFree = false;
  };
  const run = controller.run('a', list(), 'header', load, { setState });
  await vi.waitFor(() => expect(state.isFree).toBe(false));
  await Promise.resolve();
  // The load is over, but its result is held while the page is away, so no Idle has been set yet.
  expect(states).toEqual([HeaderRefreshing]);
  state.isFree = true;
  controller.refresh();
  await run;
  expect(states).toEqual([HeaderRefreshing, Idle]);
  // A failure becomes a notice and doesn't reject, so callers needn't catch anything.
  await expect(
    controller.run('a', list(), 'header', () => Promise.reject(new Error('no network'))),
  ).resolves.toBeUndefined();
});

test('a load that fails is told beside its list until that is asked for anew', async () => {
  const { controller, state } = page();
  const store = list();
  const told = vi.fn();
  controller.subscribe(told);
  const fail = (message: string) => () => Promise.reject(new Error(message));
  await controller.run('a', store, 'header', fail('no network'));
  await controller.run('b', list(), 'header', fail('closed'));
  await controller.run('c', list(), 'header', () => Promise.reject(cancelled()));
  // The two failures are announced once each. The cancelled load makes no notice, and starting a
  // load announces nothing where there was no notice to remove.
  expect(told).toHaveBeenCalledTimes(2);
  const { id = 0, message } = controller.notice() ?? {};
  expect(message).toBe('closed');
  controller.closeNotice(id);
  expect(controller.notice()?.message).toBe('no network');
  // Asking for the list again removes its notice as the load starts, whatever comes of it.
  await controller.run('a', store, 'header', async () => undefined);
  expect(controller.notice()).toBeUndefined();
  await controller.run('a', store, 'header', fail('no network'));
  state.hasEnded = true;
  controller.refresh();
  expect(controller.notice()).toBeUndefined();
});

test('figures are read once their page is in use, and say in it why they can’t be', async () => {
  const { controller, state, settle } = page();
  const load = vi.fn(() => Promise.reject(new Error('no network')));
  state.isFree = false;
  controller.loadFigures('chart', {}, load);
  // Nothing was queued while the page was out of use, so this runs nothing. The job itself is kept
  // until `refresh` below.
  settle();
  expect(load).not.toHaveBeenCalled();
  state.isFree = true;
  controller.refresh();
  settle();
  // The put-off job doesn't hand out the promise of its load, so the test has to wait for the
  // notice to appear.
  await vi.waitFor(() => expect(controller.notice()?.message).toBe('no network'));
});

test('a notice is as high as its text, within its room', () => {
  // With borders of 1, a text of 100 and the button of 44 make 144 + 2 = 146. An empty text gets
  // the least height, 88 + 2 = 90, and 900 is cut to the room of 300.
  expect([100, 0, 900].map((text) => noticeHeight(text, 300, 1))).toEqual([146, 90, 300]);
});
