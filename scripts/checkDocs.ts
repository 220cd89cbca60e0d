// What the documents name is there: files, names in the code, and the captions that README.md has readers press.
import { readFileSync } from 'node:fs';
import { sourceFiles } from './sourceFiles';

/** Of the page that the guide to a new screen has its reader write. */
const EXAMPLE = /notes?\b|^Note[A-Z]/;
/** Made by a command. */
const MADE = /^(android|\.data)\//;
const PATH = /^[\w.-]+(\/[\w.-]+)+\/?$|^[\w.-]+\.(ts|tsx|mjs|md|json|jsonl|txt|yaml)$/;
const NAME = /(?<![\w$'-])[A-Za-z]+[a-z][A-Z][\w$]*/g;

const read = (path: string) => readFileSync(path, 'utf8');
const files = sourceFiles();
const code = files.filter((path) => /\.(tsx?|mjs|cjs|json|jsonl)$/.test(path));
const names = new Set(code.flatMap((path) => read(path).match(/[A-Za-z_$][\w$]*/g) ?? []));
const isThere = (path: string) =>
  files.some((file) => `/${file}/`.includes(`/${path.replace(/\/$/, '')}/`));

const faults: string[] = [];

for (const path of ['CONTRIBUTING.md', 'README.md', 'server/contract/README.md']) {
  read(path)
    .split('\n')
    .forEach((line, index) => {
      const tell = (what: string) => faults.push(`${path}:${index + 1} names ${what}`);
      for (const [, span] of line.matchAll(/`([^`]+)`/g)) {
        if (EXAMPLE.test(span) || MADE.test(span)) continue;
        if (PATH.test(span)) {
          if (!isThere(span) && !isThere(`${span}.ts`)) tell(span);
        } else if (path !== 'README.md') {
          for (const name of span.match(NAME) ?? []) if (!names.has(name)) tell(name);
        }
      }
    });
}

const captions = files
  .filter((path) => /^(src\/resource\/texts\/en\/|server\/demo\/|scripts\/.*\.mjs$)/.test(path))
  .map(read)
  .join('\n');
const [, guide] = read('README.md').split(/^## (?=Try it|What it doesn't)/m);
for (const [, caption] of guide.replace(/(`+)[^`]+\1/g, '').matchAll(/"([^"]+)"/g)) {
  if (!captions.includes(caption)) faults.push(`README.md has its reader look for "${caption}"`);
}

for (const fault of faults) console.error(`${fault}, which isn't there`);
process.exit(faults.length ? 1 : 0);
