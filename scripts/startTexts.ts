import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

const ENDS = ['.tsx', '.ts', '.js', '.web.tsx', '.web.ts', '.web.js'];
const IMPORT = /^(?:import|export)(?! type\b)(?:[^'"();]*\sfrom)?\s*'(\.[^']+)'/gm;
const TEXTS = 'src/resource/texts';

/** The modules that a phone or a browser has before the first part comes by `import()`, with what is in them. */
function startModules(path: string, known = new Map<string, string>()) {
  const source = readFileSync(path, 'utf8');
  known.set(path, source);
  for (const [, name] of source.matchAll(IMPORT)) {
    const files = ENDS.map((end) => join(dirname(path), name) + end).filter(existsSync);
    for (const file of files) if (!known.has(file)) startModules(file, known);
  }
  return known;
}

const WORD = /'([^'\n]+)'|"([^"\n]+)"/g;
const PUT_TOGETHER = /(?<![\w$])t\(`(\w*)\$/g;

/** The texts that these modules name, by their keys, with one of the modules. */
export function startTexts(texts: object) {
  const found = new Map<string, string>();
  for (const [path, source] of startModules('src/shell/index.ts')) {
    if (path.startsWith(TEXTS)) continue;
    const named = [...source.matchAll(WORD)].map(([, word, other = word]) => other);
    for (const [, beginning] of source.matchAll(PUT_TOGETHER)) {
      named.push(...Object.keys(texts).filter((key) => key.startsWith(beginning)));
    }
    for (const key of named) if (key in texts) found.set(key, path);
  }
  return found;
}

/** Takes a text from its area to those of the start, in each language. */
export function moveToStart(key: string) {
  const entry = new RegExp(`^  ['"]?${key}['"]?:[^]*?\\n(?=  \\S|\\})`, 'm');
  for (const language of readdirSync(TEXTS).filter((name) => !name.includes('.'))) {
    const start = join(TEXTS, language, 'start.ts');
    for (const area of readdirSync(join(TEXTS, language))) {
      const path = join(TEXTS, language, area);
      const texts = readFileSync(path, 'utf8');
      const [found] = entry.exec(texts) ?? [];
      if (!found || path === start) continue;
      writeFileSync(path, texts.replace(found, ''));
      writeFileSync(
        start,
        readFileSync(start, 'utf8').replace(/\};\s*$/, () => `${found}};\n`),
      );
    }
  }
}
