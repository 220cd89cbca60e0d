import { expect, test, vi } from 'vitest';
import { askedFrom } from './askedFrom';
import { sendCode, sentCode } from './smsCodes';

const numberOf = (index: number) => String(13800100000 + index);

test('a page that needs no login sends one code a minute to a number, and few to all of them', () => {
  vi.useFakeTimers();
  sendCode(numberOf(0), 'claim');
  const first = sentCode(numberOf(0), 'claim');
  for (let again = 0; again < 100; again += 1) sendCode(numberOf(0), 'claim');
  expect(sentCode(numberOf(0), 'claim')).toBe(first);

  const flood = () => {
    for (let index = 1; index < 150; index += 1) sendCode(numberOf(index), 'claim');
  };
  expect(flood).toThrow('过于频繁');
  expect(() => sendCode(numberOf(0), 'login')).not.toThrow();
  vi.advanceTimersByTime(61_000);
  expect(() => sendCode(numberOf(200), 'claim')).not.toThrow();

  // Two devices that ask for many leave some to everybody else.
  vi.advanceTimersByTime(61_000);
  const sendFrom = (from: string, index: number) =>
    askedFrom(from, () => sendCode(numberOf(index), 'claim'));
  for (let index = 300; index < 340; index += 1) {
    try {
      sendFrom(`phone ${index % 2}`, index);
    } catch {
      // He asks for too many.
    }
  }
  expect(() => sendFrom('customer', 400)).not.toThrow();
  vi.useRealTimers();
});
