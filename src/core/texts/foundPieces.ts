import { searchable, wordsIn } from './searchable';

export interface TextPiece {
  value: string;
  highLight: boolean;
}

/** Cuts a text where one of the words stands in it. */
export function foundPieces(
  text: string,
  sought: readonly string[],
  compared: (text: string) => string = searchable,
): TextPiece[] {
  const words = sought.flatMap(wordsIn).map(compared).filter(Boolean);
  if (!words.length) return [{ value: text, highLight: false }];
  // A letter can become two, and an accent none.
  const letters = Array.from(text.matchAll(/./gsu), ({ 0: letter, index }) => ({
    plain: compared(letter),
    index,
  }));
  const places = letters.flatMap(({ plain, index }) => Array(plain.length).fill(index));
  const pattern = words.map((word) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')).join('|');
  /** An accent of its own goes with its letter, a dash doesn't. */
  const after = (place: number) =>
    letters.find(({ plain, index }) => index > place && (plain || text[index] === '-'))?.index;
  const found = letters
    .map(({ plain }) => plain)
    .join('')
    .matchAll(new RegExp(pattern, 'g'));
  const ends = Array.from(found, ({ 0: word, index }) => [
    places[index],
    after(places[index + word.length - 1]) ?? text.length,
  ]).flat();
  return [...ends, text.length]
    .map((end, at) => ({ value: text.slice(ends[at - 1] ?? 0, end), highLight: at % 2 === 1 }))
    .filter(({ value }) => value);
}
