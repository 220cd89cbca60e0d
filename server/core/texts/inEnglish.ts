import { ENGLISH } from './english';

const GAP = '{}';

const plain = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

/** Sentences with numbers or names in them, the most telling ones first. */
const patterns = Object.entries(ENGLISH)
  .filter(([chinese]) => chinese.includes(GAP))
  .sort(([one], [other]) => other.replaceAll(GAP, '').length - one.replaceAll(GAP, '').length)
  .map(([chinese, english]) => {
    const parts = chinese.split(GAP).map(plain);
    return { pattern: RegExp(`^${parts.join('(.+?)')}$`), english };
  });

function sentence(text: string): string {
  if (Object.hasOwn(ENGLISH, text)) return ENGLISH[text];
  for (const { pattern, english } of patterns) {
    const found = pattern.exec(text);
    if (!found) continue;
    const values = found.slice(1).map(sentence);
    let next = 0;
    return english.replace(/\{(\d?)\}/g, (_gap, place) => {
      next += 1;
      return values[(Number(place) || next) - 1];
    });
  }
  return text;
}

/** A message of the server for whoever doesn't read Chinese; what nobody has translated stays as it is. */
export const inEnglish = (message: string) => message.split('\n').map(sentence).join('\n');
