/*
 * Plays presses, reports of the pop-up and changes of the page against a service menu in a fixed
 * order. After each step it notes 1 if the menu is visible and 0 if not, and at the end whether
 * the menu is available.
 */
import { expect, test } from 'vitest';
import { createServiceMenu } from './createServiceMenu';

type Step =
  | 'open'
  | 'close'
  | 'toggle'
  | 'shown'
  | 'gone'
  | 'page busy'
  | 'page free'
  | 'page ends'
  | 'refresh';

/** Does the steps and tells after each whether the pop-up is to be seen. */
function run(steps: Step[]) {
  let isFree = true;
  let hasEnded = false;
  const menu = createServiceMenu({
    subscribe: () => () => undefined,
    // A busy page is still valid: it only refuses to open the menu, which therefore stays
    // available.
    valid: () => !hasEnded,
    canInteract: () => isFree && !hasEnded,
    terminal: () => hasEnded,
  });
  menu.mount();
  const deeds: Record<Step, () => unknown> = {
    open: () => menu.request(true),
    close: () => menu.request(false),
    toggle: () => menu.toggle(),
    shown: () => menu.onShow(),
    gone: () => menu.onDismiss(),
    refresh: () => menu.refresh(),
    'page busy': () => {
      // Only the flag changes; a menu that waits learns of it at the next 'refresh' step.
      isFree = false;
    },
    'page free': () => {
      isFree = true;
    },
    'page ends': () => {
      hasEnded = true;
    },
  };
  const seen = steps.map((step) => {
    deeds[step]();
    return menu.visible ? 1 : 0;
  });
  return [seen.join(''), menu.available()];
}

// In 'opens again after a close', the first toggle starts closing and the second only records the
// wish to open. 'gone' then opens the menu anew, which gives 11001.
test.each<[string, Step[], string, boolean]>([
  ['opens and closes', ['open', 'shown', 'close', 'gone'], '1100', true],
  ['isn’t opened on a page in the background', ['page busy', 'open'], '00', true],
  ['closes as soon as it has appeared', ['open', 'close', 'shown', 'gone'], '1100', true],
  ['opens again after a close', ['open', 'shown', 'toggle', 'toggle', 'gone'], '11001', false],
  [
    'waits for its page, and then opens',
    ['open', 'shown', 'close', 'open', 'page busy', 'gone', 'refresh', 'page free', 'refresh'],
    '110000001',
    false,
  ],
  [
    'gives up waiting',
    ['open', 'shown', 'close', 'open', 'page busy', 'gone', 'close', 'page free', 'refresh'],
    '110000000',
    true,
  ],
  ['goes with its page', ['open', 'shown', 'page ends', 'refresh', 'gone'], '11100', false],
  ['ignores reports that belong to no phase', ['shown', 'gone', 'open', 'gone'], '0011', false],
])('the menu %s', (_case, steps, seen, isAvailable) => {
  expect(run(steps)).toEqual([seen, isAvailable]);
});
