// Which text is missing in Simplified Chinese or English, which key stands in two files, and whose
// placeholders differ from the Chinese text. What the other languages lack is only told.
// And which field would cut a name: letters say a third of what Chinese characters do, so what takes a name
// asks `longestName`. Numbers, codes and passwords have a length of their own.
// And which text of the first screens stands elsewhere than in `start.ts`, the only one that is there by then: `--write`
// brings it there.
import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { moveToStart, startTexts } from './startTexts';

const TEXTS = 'src/resource/texts';
const NEEDED = ['zhHansCn', 'en'];
const OTHERS = ['zhHantCn', 'ja', 'th', 'ru', 'es', 'ka'];
const MOST_NAMED = 20;
const KEY = /(?<![\w$])t\(\s*(?:'((?:[^'\\]|\\.)*)'|"((?:[^"\\]|\\.)*)")\s*[,)]/g;
const ONE_OF_TWO = /(?<![\w$])t\([^(){}]*\?\s*'([^']+)'\s*:\s*'([^']+)'/g;

const LEAST_LENGTH = 30;
const LENGTH = /\b(?:maxLength1?|characterLengthLimit|longestName)(?:=\{|: )(\w+)/g;
const NUMBER = /keyboardType1?(?:=|: )\{?['"](?:num|decimal)|<NumberInput|type="num"/;
const CODE = /t\('(?:specCode|passwordRules|inputSmsCode)'\)/;

type Texts = Record<string, string>;

const faults: string[] = [];

const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .map((path) => join('src', path))
  .filter((path) => /\.tsx?$/.test(path) && !/\.test\.tsx?$/.test(path));

const usedIn = new Map<string, string>();
for (const path of sources) {
  const source = readFileSync(path, 'utf8');
  for (const { 0: limit, 1: given, index } of source.matchAll(LENGTH)) {
    const length = Number(new RegExp(`\\b${given} = (\\d+);`).exec(source)?.[1] ?? given);
    // The element around it, or the options.
    const start = Math.max(source.lastIndexOf('<', index), source.lastIndexOf('{\n', index));
    const end = index + source.slice(index).search(/\/>|\}\)|\n\s*\}/);
    const field = source.slice(start, end);
    if (length < LEAST_LENGTH && !NUMBER.test(field) && !CODE.test(field)) {
      faults.push(`${path}: "${limit}" cuts names of letters, take longestName(${given})`);
    }
  }
  for (const [, ...keys] of [...source.matchAll(KEY), ...source.matchAll(ONE_OF_TWO)]) {
    for (const key of keys) if (key) usedIn.set(key.replace(/\\(.)/g, '$1'), path);
  }
}

const placeholders = (text: string) => (text.match(/%\{\w+\}/g) ?? []).sort().join();

const load = (path: string): Texts => require(join(process.cwd(), path)).default;

const tables = new Map<string, Texts>();
for (const language of [...NEEDED, ...OTHERS]) {
  const table = load(`${TEXTS}/${language}.ts`);
  tables.set(language, table);
  const areaOf = new Map<string, string>();
  for (const file of readdirSync(join(TEXTS, language))) {
    const area = basename(file, '.ts');
    for (const key of Object.keys(load(`${TEXTS}/${language}/${file}`))) {
      const other = areaOf.get(key);
      if (other) faults.push(`"${key}" stands twice in ${language}: ${other} and ${area}`);
      if (!(key in table)) faults.push(`${language}.ts doesn't take in ${language}/${file}`);
      areaOf.set(key, area);
    }
  }
  if (!NEEDED.includes(language)) continue;
  for (const [key, path] of usedIn) {
    if (!(key in table)) faults.push(`"${key}" is missing in ${language} (${path})`);
  }
}

const [chinese, english] = [...tables.values()];

const inStart = load(`${TEXTS}/zhHansCn/start.ts`);
for (const [key, path] of startTexts(chinese)) {
  if (key in inStart) continue;
  if (process.argv.includes('--write')) moveToStart(key);
  else faults.push(`"${key}" (${path}) belongs to start.ts: npx tsx scripts/checkTexts.ts --write`);
}

for (const key of Object.keys(chinese)) {
  if (!(key in english) && !usedIn.has(key)) faults.push(`"${key}" is missing in en`);
}

for (const [language, table] of tables) {
  for (const [key, text] of Object.entries(table)) {
    if (key in chinese && placeholders(text) !== placeholders(chinese[key])) {
      faults.push(`"${key}" has other placeholders in ${language}`);
    }
    if (text.includes('{{')) faults.push(`"${key}" shows its braces in ${language}: %{name}`);
  }
  const lacking = Object.keys(chinese).filter((key) => !(key in table));
  if (OTHERS.includes(language) && lacking.length) {
    console.log(`${language} lacks ${lacking.length}: ${lacking.slice(0, MOST_NAMED).join(', ')}`);
  }
}

for (const fault of new Set(faults)) console.error(fault);
process.exit(faults.length ? 1 : 0);
