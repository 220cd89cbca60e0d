/** A blank between thousands ends no amount. */
const WORDS =
  /(?:[￥…×\u00a0!-~\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Georgian}\p{Script=Hangul}]|(?<=\d) (?=\d{3}(?!\d)))+ *|.\p{M}*/gu;

/** What stands together, with the blanks behind it: a word, an amount, a single Chinese character. */
export const wordsIn = (text: string) => text.match(WORDS) ?? [];

/** The lines that a text needs; only a word that fits into none is broken. */
export function wrapped(text: string, fitsInLine: (piece: string) => boolean) {
  const fits = (piece: string) => fitsInLine(piece.trimEnd());
  const lines: string[] = [];
  const add = (part: string) => {
    const longer = (lines.at(-1) ?? '') + part;
    if (lines.length && fits(longer)) lines[lines.length - 1] = longer;
    else if (part.trim()) lines.push(part);
  };
  for (const word of wordsIn(text)) {
    for (const part of fits(word) ? [word] : word) add(part);
  }
  return lines.map((line) => line.trimEnd());
}
