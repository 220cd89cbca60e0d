import { ENGLISH } from './english';

const GAP = '{}';

/** A value by its order or its number, and words that go by the value before them: "{:coupon|coupons}". */
const GAPS = /\{(\d?)(?::([^|}]+)\|([^}]+))?\}/g;

const plain = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

/** Says in English what the table has; what nobody has translated stays as it is. */
export function translator(table: Record<string, string>) {
  /** Sentences with numbers or names in them, the most telling ones first. */
  const patterns = Object.entries(table)
    .filter(([chinese]) => chinese.includes(GAP))
    .sort(([one], [other]) => other.replaceAll(GAP, '').length - one.replaceAll(GAP, '').length)
    .map(([chinese, english]) => {
      const parts = chinese.split(GAP).map(plain);
      return { pattern: RegExp(`^${parts.join('(.+?)')}$`), english };
    });

  return function sentence(text: string): string {
    if (Object.hasOwn(table, text)) return table[text];
    for (const { pattern, english } of patterns) {
      const found = pattern.exec(text);
      if (!found) continue;
      const values = found.slice(1).map(sentence);
      let next = 0;
      let last = '';
      return english.replace(GAPS, (_gap, place, one, several) => {
        if (several) return last === '1' ? one : several;
        next += 1;
        last = values[(Number(place) || next) - 1];
        return last;
      });
    }
    // Several in one sentence, all of them the server's.
    const parts = text.split('，');
    const said = parts.map((part) => (parts.length > 1 ? sentence(part) : part));
    return said.some((part, place) => part === parts[place]) ? text : said.join(', ');
  };
}

const sentence = translator(ENGLISH);

/** A message of the server for whoever doesn't read Chinese. */
export const inEnglish = (message: string) => message.split('\n').map(sentence).join('\n');
