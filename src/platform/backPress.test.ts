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
    expect([document.activeElement, close.mock.calls.length]).toEqual([document.body, 0]);
    press(document.body);
    expect(close).toHaveBeenCalledTimes(1);
    stop();
  },
);
