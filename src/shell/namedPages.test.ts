/*
 * Reads the program's sources as text and compares the page names they open with those that route
 * tables and nested navigators define, so a mistyped name fails here and not on a press.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { i18n } from '../core/texts/i18n';

const OPENED =
  /(?:\b(?:navigate|push|replace)\(\s*|\bconst [A-Z_]+ = |\b(?:page|route|target|targetScreen): |(?<!', \{ )screen: )'([A-Z]\w+(?:Screen|Editor|Modal|Stack))'/g;
/**
 * Exactly two spaces: keys nested deeper in a table are not routes.
 */
const ROUTE = /^ {2}(\w+): \{/gm;
const NESTED_ROUTE = /<\w+\.Screen\s+name="(\w+)"/g;

test('each page that is opened by its name is there', () => {
  const src = join(__dirname, '..');
  const files = (readdirSync(src, { recursive: true }) as string[]).filter(
    (file) => /(?<!\.test)\.tsx?$/.test(file) && !file.startsWith('gallery'),
  );
  const namesIn = (some: string[], pattern: RegExp) =>
    some.flatMap((file) =>
      [...readFileSync(join(src, file), 'utf8').matchAll(pattern)].map(([, name]) => name),
    );
  const tables = files.filter((file) => /(routes\.ts|modalHosts\.tsx)$/.test(file));
  const pages = new Set([...namesIn(tables, ROUTE), ...namesIn(files, NESTED_ROUTE)]);
  const opened = new Set(namesIn(files, OPENED));
  // Guards the next check, which would pass with nothing found if the pattern no longer matched.
  expect(opened.size).toBeGreaterThan(pages.size / 2);
  expect([...opened].filter((name) => !pages.has(name))).toEqual([]);
});

test.each([
  'CusomerTimesCardScreen',
  'TimesCardOpenScreen',
  'WrAssociateUpstreamScreen',
  'WrInventoryQuickcheckScreen',
  'WrSelectProviderScreen',
  'WrSettingScreen',
])('“%s” is called by a name that a shop knows', (name) => {
  expect(i18n.t(name)).not.toBe(name);
});
