import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

const namesIn = (file: string) =>
  new Set(readFileSync(file, 'utf8').match(/\bEXPO_PUBLIC_\w+/g) ?? []);

test('whoever builds the application finds each of its settings on one page', () => {
  expect([...namesIn('.env.example')].sort()).toEqual([...namesIn('src/core/AppConfig.ts')].sort());
});
