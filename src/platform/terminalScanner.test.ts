// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { codeFreeFields } from './codeFreeFields';
import { terminalScanner } from './terminalScanner';
import { testKey } from './testKey';

/**
 * Event time runs on through the tests: each key typed by the helper below moves it forward.
 */
let time = 10_000;

function type(text: string, keyMs = 5, target: EventTarget = document.body) {
  for (const key of [...text, 'Enter']) {
    time += keyMs;
    target.dispatchEvent(testKey(key, time));
  }
}

// 6901 goes to a field that isn't among the codeFreeFields. 6902 has gaps of 120 ms, over the 100
// allowed, so every key starts anew. 6905 comes after the end.
test('only what is typed as fast as a scanner does, and into no field, is a code', () => {
  const codes: string[] = [];
  const stop = terminalScanner.subscribe((code) => codes.push(code));
  const field = document.body.appendChild(document.createElement('input'));
  type('6901', 5, field);
  type('6902', 120);
  type('6903');
  type('6904');
  stop();
  type('6905');
  expect(codes).toEqual(['6903', '6904']);
});

test.each([
  // There the keys 2 and 3 type signs that a code could have.
  ['Thai', ['จ', '/', '-', 'ฟ', 'ฤ'], ['Digit0', 'Digit2', 'Digit3', 'KeyA', 'KeyA'], '023aA'],
  ['Russian', ['й', 'Й', '1', '-'], ['KeyQ', 'KeyQ', 'Digit1', 'Minus'], 'qQ1-'],
])('a scanner types its code on a keyboard that is set to %s', (_language, keys, places, code) => {
  const codes: string[] = [];
  const stop = terminalScanner.subscribe((read) => codes.push(read));
  keys.forEach((key, index) => {
    // A place that repeats the one before is typed with Shift: KeyA twice gives a, then A.
    const shiftKey = places[index - 1] === places[index];
    document.body.dispatchEvent(testKey(key, time, { code: places[index], shiftKey }));
  });
  document.body.dispatchEvent(testKey('Enter', time));
  stop();
  expect(codes).toEqual([code]);
});

test('a busy device hands on a code late, but whole', () => {
  const codes: string[] = [];
  const stop = terminalScanner.subscribe((code) => codes.push(code));
  // The clock moves 120 ms per key while the events keep one timeStamp, so this passes only if
  // gaps are measured by the events.
  vi.useFakeTimers({ toFake: ['Date', 'performance'] });
  for (const key of [...'6901', 'Enter']) {
    vi.advanceTimersByTime(120);
    document.body.dispatchEvent(testKey(key, time));
  }
  vi.useRealTimers();
  stop();
  expect(codes).toEqual(['6901']);
});

// Four signs at 60 ms each allow 240 ms from the first key to Enter. The cases take 20, 200 and
// 300 ms.
test.each([
  ['a scanner', 5, true],
  ['one that is slow', 50, true],
  ['a person in a hurry', 75, false],
])('what %s types into a field for a number', (_who, keyMs, isCode) => {
  const codes: unknown[] = [];
  const stop = terminalScanner.subscribe((...code) => codes.push(code));
  const field = document.body.appendChild(document.createElement('input'));
  codeFreeFields.add(field);
  field.value = '100';
  [...'6901', 'Enter'].forEach((key, index) => {
    const event = testKey(key, 10_000 + index * keyMs);
    // Dispatched events put no text into a field, so the test does it, unless the key was
    // prevented. The first sign replaces 100, as if that were selected.
    if (field.dispatchEvent(event) && key !== 'Enter') {
      field.value = index ? field.value + key : key;
    }
  });
  stop();
  expect(codes).toEqual(isCode ? [['6901', true]] : []);
  // After a scan the field has its old number back; what a person typed stays.
  expect(field.value).toBe(isCode ? '100' : '6901');
});
