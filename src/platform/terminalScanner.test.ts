// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { terminalScanner } from './terminalScanner';

async function type(text: string, pauseMs = 0, target: EventTarget = document.body) {
  for (const key of [...text, 'Enter']) {
    target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
    if (pauseMs) await new Promise((resolve) => setTimeout(resolve, pauseMs));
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
