// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { codeFreeFields } from './codeFreeFields';
import { terminalScanner } from './terminalScanner';

const press = (key: string) =>
  new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function type(text: string, pauseMs = 0, target: EventTarget = document.body) {
  for (const key of [...text, 'Enter']) {
    target.dispatchEvent(press(key));
    if (pauseMs) await pause(pauseMs);
  }
}

test('only what is typed as fast as a scanner does, and into no field, is a code', async () => {
  const codes: string[] = [];
  const stop = terminalScanner.subscribe((code) => codes.push(code));
  const field = document.body.appendChild(document.createElement('input'));
  await type('6901', 0, field);
  await type('6902', 120);
  await type('6903');
  await type('6904');
  stop();
  await type('6905');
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
    const shiftKey = places[index - 1] === places[index];
    const event = { key, code: places[index], shiftKey, bubbles: true };
    document.body.dispatchEvent(new KeyboardEvent('keydown', event));
  });
  document.body.dispatchEvent(press('Enter'));
  stop();
  expect(codes).toEqual([code]);
});

test('a busy device hands on a code late, but whole', async () => {
  const codes: string[] = [];
  const stop = terminalScanner.subscribe((code) => codes.push(code));
  for (const event of [...'6901', 'Enter'].map(press)) {
    await pause(120);
    document.body.dispatchEvent(event);
  }
  stop();
  expect(codes).toEqual(['6901']);
});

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
    const event = press(key);
    Object.defineProperty(event, 'timeStamp', { value: 10_000 + index * keyMs });
    if (field.dispatchEvent(event) && key !== 'Enter') {
      field.value = index ? field.value + key : key;
    }
  });
  stop();
  expect(codes).toEqual(isCode ? [['6901', true]] : []);
  expect(field.value).toBe(isCode ? '100' : '6901');
});
