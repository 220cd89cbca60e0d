/*
 * Feeds rows of scroll offsets to a fresh WayBack and checks only its last answer.
 */
import { expect, test } from 'vitest';
import { WayBack } from './WayBack';

/**
 * The start is left out and the end may be overstepped: steps(0, 2000, 12) runs from 12 to 2004,
 * which is why the wheel's way up begins at 2004.
 */
const steps = (from: number, to: number, by: number) =>
  Array.from({ length: Math.ceil(Math.abs(to - from) / by) }, (_, step) =>
    to > from ? from + (step + 1) * by : from - (step + 1) * by,
  );

test.each<[string, number[], boolean]>([
  ['on the way down', steps(0, 2000, 100), false],
  ['with a quick swipe up', [...steps(0, 2000, 100), 1900], true],
  ['with a wheel, which moves by little', [...steps(0, 2000, 12), ...steps(2004, 1950, 6)], true],
  ['after a trembling finger', [...steps(0, 2000, 100), 1990, 2005, 1990], false],
  ['after going on down', [...steps(0, 2000, 100), 1900, 1915, 1935], false],
  ['near the top', [...steps(0, 700, 100), 600, 490], false],
])('back to the top %s', (_how, offsets, isWanted) => {
  const way = new WayBack();
  expect(offsets.map((y) => way.scrollTo(y)).at(-1)).toBe(isWanted);
});
