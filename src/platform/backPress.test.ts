// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { backPress } from './backPress';

const press = (target: EventTarget) =>
  target.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));

test.each(['input', 'textarea'])(
  'who types in an %s of a page leaves the field by Escape, and then the page',
  (tag) => {
    const close = vi.fn(() => true);
    const stop = backPress.subscribe(close);
    const field = document.body.appendChild(document.createElement(tag));
    field.focus();
    press(field);
    // The first Escape was spent on leaving the field, so the handler hasn't been asked yet.
    expect([document.activeElement, close.mock.calls.length]).toEqual([document.body, 0]);
    press(document.body);
    expect(close).toHaveBeenCalledTimes(1);
    stop();
  },
);

test('a question that has to be answered keeps nobody from leaving the first page by the browser’s Back', async () => {
  // This entry stands for what the tab showed before; the one pushed over it is the first page.
  history.replaceState('elsewhere', '');
  history.pushState(null, '');
  const ask = vi.fn(() => true);
  // Two handlers at depth 0 call for one more history entry. `ask` subscribed last, so it is asked
  // first.
  const stops = [() => false, ask].map((handler) => backPress.subscribe(handler));
  for (const presses of [1, 2]) {
    const hasMoved = new Promise((resolve) => {
      // `history.back()` moves only later, so the next press has to wait for `popstate`.
      window.addEventListener('popstate', () => setTimeout(resolve), { once: true });
    });
    history.back();
    await hasMoved;
    expect(ask).toHaveBeenCalledTimes(presses);
  }
  // Had the first press put the entry back, the second would have ended on the first page.
  expect(history.state).toBe('elsewhere');
  for (const stop of stops) stop();
});
