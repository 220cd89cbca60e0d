/*
 * Checks a version range that includes its lower bound and excludes its upper one, by setting the
 * shared device and stores before each call.
 */
import { expect, test } from 'vitest';
import { device } from '../platform/device';
import { canChooseScrollToTop } from './setupScrollViewScrollToTopHook';
import { stores } from './stores';

// Parts compare as numbers, so 16.10 lies above 16.9.
test.each([
  ['15.4', '15.0,16.0', true],
  ['16.0', '15.0,16.0', false],
  ['14.8', '15.0,16.0', false],
  ['16.10', '16.9', true],
  ['18.1', '15.0', true],
  ['18.1', '', false],
])('iOS %s with the bounds "%s": %s', (systemVersion, bounds, expected) => {
  Object.assign(device, { os: 'ios', systemVersion });
  stores.commonStore = { scrollsToTopDisableVersion: bounds } as typeof stores.commonStore;
  expect(canChooseScrollToTop()).toBe(expected);
});
