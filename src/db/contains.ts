import { NEEDS_NO_BLANKS, searchable, wordsIn } from '../core/texts/searchable';
import type { SqlCondition } from './SqlCondition';

/**
 * The database knows the capitals of English alone. Names stand beside their searchable form; a remark
 * is found as it is typed, and as a sentence begins.
 */
function formsOf(typed: string) {
  const word = typed.replaceAll('-', '');
  if (/^[\x20-\x7e]*$/.test(word)) return [word];
  const [first, ...rest] = word.toLowerCase();
  return [...new Set([word, searchable(word), first.toUpperCase() + rest.join('')])];
}

/** A column without the signs that make no difference to such a word. */
const compared = (column: string, word: string) =>
  (NEEDS_NO_BLANKS.test(word) ? ['-', ' ', '\u3000'] : ['-']).reduce(
    (text, sign) => `replace(${text}, '${sign}', '')`,
    column,
  );

/** True where any of the columns holds each word somewhere; "%" and "_" stand for themselves. */
export function contains(columns: string[], text: string): SqlCondition {
  const forms = wordsIn(text).map(formsOf);
  const parameters: Record<string, string> = {};
  const words = forms.map((own, place) => {
    const ways = own.flatMap((form, way) => {
      const name = `word${place}_${way}`;
      parameters[name] = `%${form.replace(/[\\%_]/g, '\\$&')}%`;
      return columns.map((column) => `${compared(column, form)} LIKE :${name} ESCAPE '\\'`);
    });
    return `(${ways.join(' OR ')})`;
  });
  return { where: words.join(' AND ') || '1', parameters };
}
