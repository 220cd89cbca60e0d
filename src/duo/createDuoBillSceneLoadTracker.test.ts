/*
 * Feeds the tracker with loads that the test ends by hand and records its ready and pending calls
 * in order. Ready needs both the end of the newest load and complete, whichever comes first, from
 * a tracker that is enabled and in front.
 */
import { expect, test } from 'vitest';
import { createDuoBillSceneLoadTracker } from './createDuoBillSceneLoadTracker';

function setup({ enabled = true, isInFront = true } = {}) {
  const events: string[] = [];
  const tracker = createDuoBillSceneLoadTracker({
    enabled,
    isCurrent: () => isInFront,
    onReady: () => events.push('ready'),
    onPending: () => events.push('pending'),
  });
  return { events, tracker };
}

/**
 * A timer fires after the promise callbacks that are already queued, so the tracker has heard of
 * an ended load by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('a bill is ready when its newest load has ended and its editor is complete', async () => {
  const { events, tracker } = setup();
  let endFirst = () => {};
  tracker.track(new Promise<void>((resolve) => (endFirst = resolve)));
  tracker.complete();
  let endSecond = () => {};
  tracker.track(new Promise<void>((resolve) => (endSecond = resolve)));
  // This load has ticket 1 and the newest is 2, so its end is ignored.
  endFirst();
  await settled();
  expect(events).toEqual([]);
  endSecond();
  await settled();
  expect(events).toEqual(['ready']);

  const begun = tracker.begin();
  // A failed load leaves isLoaded false, so the complete that follows reports nothing.
  tracker.track(Promise.reject(new Error('offline'))).catch(() => {});
  tracker.complete();
  await settled();
  expect(events).toEqual(['ready', 'pending']);
  // complete still holds from before the failure, so this load alone makes the bill ready and
  // resolves begun.
  tracker.track(Promise.resolve());
  await begun;
  expect(events).toEqual(['ready', 'pending', 'ready']);
});

test.each([
  ['a phone run', setup({ enabled: false })],
  ['a page that is no longer in front', setup({ isInFront: false })],
])('nothing is reported for %s', async (_what, { events, tracker }) => {
  await tracker.track(Promise.resolve());
  tracker.complete();
  await settled();
  expect(events).toEqual([]);
});
