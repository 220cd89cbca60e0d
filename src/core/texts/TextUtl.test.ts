/*
 * Checks the text helpers by plain results: highlighting, pinyin search and the reading of links.
 * Highlighted pieces are first folded into one string, so a case shows at once what was marked and
 * that no character was lost.
 */
import { expect, test } from 'vitest';
import { TextUtl } from './TextUtl';

function marked(text: string, ...words: string[]) {
  return TextUtl.highLightFunc([text], words)
    .map(({ value, highLight }) => (highLight ? `[${value}]` : value))
    .join('');
}

test.each([
  ['the matching part', marked('ABC123', '123'), 'ABC[123]'],
  ['every match, in any case', marked('Abc-abc', 'ABC'), '[Abc]-[abc]'],
  ['one of several words', marked('红色连衣裙', 'hs', '红色'), '[红色]连衣裙'],
  ['signs of expressions are plain text', marked('A.B*(1)', '.', '(1)'), 'A[.]B*[(1)]'],
  ['each word, without accents', marked('Robe d’été José', 'jose ete'), 'Robe d’[été] [José]'],
  ['an accent of its own with its letter', marked('Jose\u0301 B', 'jose'), '[Jose\u0301] B'],
  [
    'letters that are written as one',
    marked('ﬁne ½ ゴールド', 'fine', 'るど'),
    '[ﬁne] ½ ゴー[ルド]',
  ],
  ['no search text marks nothing', marked('ABC123', ''), 'ABC123'],
])('highlights %s', (_reason, result, expected) => {
  expect(result).toBe(expected);
});

test('pinyin finds the Chinese part of a name', async () => {
  // Until the dictionary has arrived, `pyMatchFunc` answers with an empty string, so the matches
  // below depend on this wait.
  await TextUtl.loadPinyin();
  expect(TextUtl.pyMatchFunc('修身牛仔裤', 'nz')).toBe('牛仔');
  expect(TextUtl.pyMatchFunc('修身牛仔裤', 'niuzai')).toBe('牛仔');
  expect(TextUtl.pyMatchFunc('修身牛仔裤', 'xyz')).toBe('');
  expect(TextUtl.pyMatchFunc('修身牛仔裤', '')).toBe('');
});

// All three values must be there. "billid=8=8" splits into three pieces and is dropped, which
// leaves no bill number and so no result.
test.each([
  [
    'a supplier bill',
    'https://a.b/c?sn=S1&epid=5&billid=88',
    { sn: 'S1', epid: '5', billid: '88' },
  ],
  ['a code without a bill number', 'https://a.b/c?sn=S1&epid=5', undefined],
  ['a value with "=" drops its pair', 'x?sn=S1&epid=5&billid=8=8', undefined],
])('reads %s', (_reason, text, expected) => {
  expect(TextUtl.getBillParamsByUrl(text)).toEqual(expected);
});

test('reads the query of a link', () => {
  // The fragment after "#" is cut off before the values are decoded.
  expect(TextUtl.getUrlParams('https://a.b/c?s=1&m=%E7%BA%A2#top')).toEqual({ s: '1', m: '红' });
  expect(TextUtl.containsChinese('A01红')).toBe(true);
  // Zero is a value; just undefined, null and the empty string count as null.
  expect(TextUtl.isNull(0)).toBe(false);
});
