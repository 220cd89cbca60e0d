/** They go on in the next line without a blank. */
const UNSPACED = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}]/u;

/**
 * How many lines a text may take, so that no word is broken: phones go on with one in the next line
 * before they make it smaller.
 */
export const linesForWords = (text: unknown, most: number) =>
  typeof text !== 'string' || UNSPACED.test(text)
    ? most
    : Math.min(most, text.trim().split(/\s+/).length);
