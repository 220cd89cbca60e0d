import { expect, test } from 'vitest';
import { highlightPieces } from './highlightPieces';

const marked = (...args: Parameters<typeof highlightPieces>) =>
  highlightPieces(...args)
    .map(({ value, highLight }) => (highLight ? `[${value}]` : value))
    .join('');

test.each([
  ['any case', marked('Shirt and shirt', 'SHIRT'), '[Shirt] and [shirt]'],
  ['the exact case', marked('Shirt and shirt', 'SHIRT', [], false), 'Shirt and shirt'],
  ['a dot is a dot', marked('a.b axb', 'a.b'), '[a.b] axb'],
  ['outer spaces are left out', marked('red shirt', ' shirt '), 'red [shirt]'],
  ['the first word that occurs', marked('red shirt', 'red', ['blue', 'shirt']), 'red [shirt]'],
  ['otherwise the single one', marked('red shirt', 'red', ['blue', 'grey']), '[red] shirt'],
  ['blanks find nothing', marked('red shirt', '  '), 'red shirt'],
])('%s', (_why, result, expected) => {
  expect(result).toBe(expected);
});
