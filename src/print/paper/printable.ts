/** Emoji, with which customers like to adorn their names. Printers do know ★, ☆, ♀ and ♂. */
const PICTURES =
  /[\u2600-\u2604\u2607-\u263f\u2641\u2643-\u27bf\u2b00-\u2bff\u{1f000}-\u{1faff}]|\p{Cf}|\ufe0f/gu;

/** What printers can say of a text, in one line: they know characters of two bytes at most. */
export const printable = (text: string) =>
  text
    // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
    .replace(/[\x00-\x1f\x7f]+/g, ' ')
    .replaceAll('¥', '￥')
    .replace(PICTURES, '');
