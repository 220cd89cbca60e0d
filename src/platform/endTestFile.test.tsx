// @vitest-environment jsdom
import { setTimeout as sleep } from 'node:timers/promises';
import { render } from '@testing-library/react';
import { useEffect, useState } from 'react';
import { expect, test } from 'vitest';
import { endTestFile } from './endTestFile';

let ticks = 0;

function Clock() {
  const [shown, show] = useState(0);
  useEffect(() => {
    const tick = () => {
      ticks += 1;
      show(ticks);
      setTimeout(tick);
    };
    tick();
  }, []);
  return shown;
}

test('after a test file’s end its pages are gone, and what was still under way does nothing', async () => {
  render(<Clock />);
  await endTestFile();
  expect(document.body.innerHTML).toBe('');
  const ticksUntilThen = ticks;
  setTimeout(() => {
    ticks += 1;
  });
  await sleep(20);
  expect(ticks).toBe(ticksUntilThen);
});
