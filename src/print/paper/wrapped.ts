/** What stands together: a word, an amount, a single Chinese character. */
const WORDS = /[￥…!-~\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Hangul}]+ *|.\p{M}*/gu;

/** The lines that a text needs; only a word that fits into none is broken. */
export function wrapped(text: string, fitsInLine: (piece: string) => boolean) {
  const fits = (piece: string) => fitsInLine(piece.trimEnd());
  const lines: string[] = [];
  const add = (part: string) => {
    const longer = (lines.at(-1) ?? '') + part;
    if (lines.length && fits(longer)) lines[lines.length - 1] = longer;
    else if (part.trim()) lines.push(part);
  };
  for (const word of text.match(WORDS) ?? []) {
    for (const part of fits(word) ? [word] : word) add(part);
  }
  return lines.map((line) => line.trimEnd());
}
