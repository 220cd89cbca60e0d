import { createRequire } from 'node:module';
import { expect, test } from 'vitest';
import { withLicences } from './licences.cjs';

test('an application names what it is made of, with what that asks for', () => {
  const { resolve } = createRequire(import.meta.url);
  const data = { code: 'module.exports=["written by the build"]' };
  const dependencies = new Map([
    [resolve('react'), { output: [] }],
    [resolve('../src/settings/about/licences.json'), { output: [{ data }] }],
  ]);
  withLicences(() => undefined)('', [], { dependencies }, {});
  const texts: string[] = JSON.parse(data.code.replace('module.exports=', ''));
  expect(texts).toHaveLength(2);
  expect(texts.find((text) => text.startsWith('react '))).toContain('Copyright (c) Meta');
  expect(texts.find((text) => text.startsWith('lucide-static '))).toContain('ISC License');
});
