import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import en from './en';
import es from './es';
import ja from './ja';
import ka from './ka';
import ru from './ru';
import th from './th';
import zhHansCn from './zhHansCn';
import zhHantCn from './zhHantCn';

const LANGUAGES: Record<string, Record<string, string>> = {
  English: en,
  Español: es,
  日本語: ja,
  ქართული: ka,
  Русский: ru,
  ไทย: th,
  繁體中文: zhHantCn,
};

const [head, , ...rows] = readFileSync('src/resource/texts/terms.md', 'utf8')
  .split('\n')
  .filter((line) => line.startsWith('|'))
  .map((row) =>
    row
      .split('|')
      .slice(1, -1)
      .map((cell) => cell.trim()),
  );

/** Words change at their end where one has more or does something with it. */
const headsOf = (term: string) =>
  term.split(' ').map((word) => word.slice(0, Math.min(4, Math.max(2, word.length - 1))));

const says = (text: string, term: string) =>
  headsOf(term).every((part) => text.toLowerCase().includes(part));

test.each(Object.entries(LANGUAGES))('%s has one word for each thing', (language, texts) => {
  const place = head.indexOf(language);
  const others = rows.flatMap((row) => {
    const words = row[place].split(', ');
    const terms = words.filter((word) => !word.startsWith('not '));
    const captions = Object.entries(zhHansCn).filter(
      ([key, chinese]) => chinese === row[0] && !texts[key].includes('%{'),
    );
    return captions
      .filter(([key]) => !terms.some((term) => says(texts[key], term)))
      .map(([key]) => `${key}: ${texts[key]}, not ${terms}`);
  });
  const refused = rows.flatMap((row) =>
    row[place].split(', ').flatMap((word) => (word.startsWith('not ') ? word.slice(4) : [])),
  );
  const former = Object.values(texts).filter((text) =>
    refused.some((word) => text.toLowerCase().includes(word)),
  );
  expect(rows.length).toBeGreaterThan(50);
  expect([...others, ...former]).toEqual([]);
});
