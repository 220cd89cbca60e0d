export interface HighlightPiece {
  value: string;
  highLight: boolean;
}

/** Cuts a text at the first of the keywords that occurs in it. */
export function highlightPieces(
  text = '',
  keyword = '',
  keywords: string[] = [],
  ignoreCase = true,
): HighlightPiece[] {
  for (const word of [...keywords, keyword]) {
    const pieces = splitByWord(text, word, ignoreCase);
    if (pieces.some((piece) => piece.highLight)) return pieces;
  }
  return [{ value: text, highLight: false }];
}

function splitByWord(text: string, keyword: string, ignoreCase: boolean): HighlightPiece[] {
  const word = keyword.trim();
  const sameCase = (value: string) => (ignoreCase ? value.toLowerCase() : value);
  if (!word || !sameCase(text).includes(sameCase(word))) return [];
  const literal = word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return text
    .split(new RegExp(`(${literal})`, ignoreCase ? 'i' : ''))
    .filter(Boolean)
    .map((value) => ({ value, highLight: sameCase(value) === sameCase(word) }));
}
