/** The first letters of a name's first two words, or one where words have no gaps: in Thai its consonant. */
export function initialsOf(name: string) {
  const [first = '', second = ''] = name.match(/[\p{L}\p{N}]+(['’]\p{L}+)*/gu) ?? [];
  const hasGaps = !/^[\u0e00-\u0e7f\u3040-\u9fff]/.test(first);
  const letters =
    (first.match(/[^เแโใไ]/u)?.[0] ?? '') + (hasGaps ? (second.match(/./u)?.[0] ?? '') : '');
  // Georgian has no capitals in names, and many phones none at all.
  return letters.replace(/[^\u10d0-\u10ff]/gu, (letter) => letter.toUpperCase());
}
