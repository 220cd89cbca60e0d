// Words in names that no dictionary knows. What travels or is stored keeps the spelling that others know
// and stands in `words.yaml`, as do the shop's own words; what is left is misspelt.
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { sourceFiles } from './sourceFiles';

const COMMENT_OR_TEXT =
  /\/\*[\s\S]*?\*\/|\/\/.*|'(?:[^'\\\n]|\\.)*'|"(?:[^"\\\n]|\\.)*"|`(?:[^`\\]|\\.)*`/g;
const PATTERN = /(?<=[(,=:!&|?[] ?)\/(?![*/])(?:\\.|\[(?:\\.|[^\]\n])*\]|[^/\n])+\//g;
const NAME = /[A-Za-z_$][\w$]*/g;
/** `findSkuById` and `SKU_IDS` are three words and two. */
const WORD = /[A-Z]+(?![a-z])|[A-Z]?[a-z]+/g;

const files = sourceFiles('*.ts', '*.tsx', '*.mjs', '*.cjs')
  // Links and usage figures name the routes, and the titles go by them.
  .filter((path) => !/\.test\.|(routes|navigation)\.ts$/.test(path));

const foundIn = new Map<string, string>();
for (const path of files) {
  const names =
    readFileSync(path, 'utf8').replace(PATTERN, ' ').replace(COMMENT_OR_TEXT, ' ').match(NAME) ??
    [];
  for (const name of new Set([...names, basename(path).replace(/\..*/, '')])) {
    for (const word of name.match(WORD) ?? []) {
      if (!foundIn.has(word.toLowerCase())) foundIn.set(word.toLowerCase(), `${name} (${path})`);
    }
  }
}

const { stdout, status, stderr } = spawnSync(
  'npx',
  ['cspell', '-c', 'scripts/words.yaml', '--words-only', '--unique', '--no-progress', 'stdin'],
  {
    input: [...foundIn.keys()].join('\n'),
    encoding: 'utf8',
    shell: process.platform === 'win32',
  },
);
const unknown = stdout.trim().split('\n').filter(Boolean);
for (const word of unknown) console.error(`"${word}" is in no dictionary: ${foundIn.get(word)}`);
if (unknown.length)
  console.error('Spell them out; words of the shop belong into scripts/words.yaml.');
if (status && !unknown.length) console.error(stderr);
process.exit(status ? 1 : 0);
