import { PassThrough } from 'node:stream';
import { expect, test } from 'vitest';
import { agreesToReset } from './agreesToReset.mjs';

const keyboard = (typed: string) => {
  const input = new PassThrough();
  input.write(`${typed}\n`);
  return Object.assign(input, { isTTY: true }) as unknown as typeof process.stdin;
};

test.each([
  ['package.json', 'delete', true],
  ['package.json', 'yes', false],
  ['package.json', '', false],
  ['missing.db', '', true],
])('whether %s goes after "%s": %s', async (file, typed, goes) => {
  const screen = new PassThrough() as unknown as typeof process.stdout;
  expect(await agreesToReset(file, keyboard(typed), screen)).toBe(goes);
});
