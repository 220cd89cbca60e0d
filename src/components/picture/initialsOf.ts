/** The first letters of a name's first two words, or one where words have no gaps: in Thai its consonant. */
export function initialsOf(name: string) {
  const [first = '', second = ''] = name.match(/[\p{L}\p{N}]+(['’]\p{L}+)*/gu) ?? [];
  const hasGaps = !/^[\u0e00-\u0e7f\u3040-\u9fff]/.test(first);
  return (
    (first.match(/[^เแโใไ]/u)?.[0] ?? '') + (hasGaps ? (second.match(/./u)?.[0] ?? '') : '')
  ).toUpperCase();
}
