// Which text is missing in Simplified Chinese or English, and which key stands in two files.
import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';

const TEXTS = 'src/resource/texts';
const KEY = /(?<![\w$])t\(\s*(?:'((?:[^'\\]|\\.)*)'|"((?:[^"\\]|\\.)*)")\s*[,)]/g;
const ONE_OF_TWO = /(?<![\w$])t\([^(){}]*\?\s*'([^']+)'\s*:\s*'([^']+)'/g;

type Texts = Record<string, string>;

const faults: string[] = [];

const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .map((path) => join('src', path))
  .filter((path) => /\.tsx?$/.test(path) && !/\.test\.tsx?$/.test(path));

const usedIn = new Map<string, string>();
for (const path of sources) {
  const source = readFileSync(path, 'utf8');
  for (const [, ...keys] of [...source.matchAll(KEY), ...source.matchAll(ONE_OF_TWO)]) {
    for (const key of keys) if (key) usedIn.set(key.replace(/\\(.)/g, '$1'), path);
  }
}

const load = (path: string): Texts => require(join(process.cwd(), path)).default;

const tables = new Map<string, Texts>();
for (const language of ['zhHansCn', 'en']) {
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
  for (const [key, path] of usedIn) {
    if (!(key in table)) faults.push(`"${key}" is missing in ${language} (${path})`);
  }
}

const [chinese, english] = [...tables.values()];
for (const key of Object.keys(chinese)) {
  if (!(key in english) && !usedIn.has(key)) faults.push(`"${key}" is missing in en`);
}

for (const fault of new Set(faults)) console.error(fault);
process.exit(faults.length ? 1 : 0);
