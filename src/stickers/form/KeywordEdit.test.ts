// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { endEditing } from '../../components/form/endEditing';
import { KeywordEdit } from './KeywordEdit';

test('words are added one by one, the last one when the form is saved', () => {
  const reported: string[][] = [];
  const edit = new KeywordEdit(['显瘦'], 3, (words) => reported.push(words));
  edit.begin();
  // Nothing is typed yet, so this adds and reports nothing.
  edit.add();
  edit.type('显瘦');
  edit.add();
  edit.type('百搭');
  // The last word has no `add` of its own: this runs the one that `begin` registered.
  endEditing();
  expect(reported).toEqual([
    ['显瘦', '显瘦'],
    ['显瘦', '显瘦', '百搭'],
  ]);
  expect(edit.isFull).toBe(true);
  // Three words are the limit, so the fourth isn't added or reported.
  edit.type('第四个');
  edit.add();
  // Removal goes by place, so of two equal words only the first disappears.
  edit.remove(0);
  expect(reported.at(-1)).toEqual(['显瘦', '百搭']);
});

test('a word whose keyboard was put away before the form is saved isn’t lost', () => {
  const reported: string[][] = [];
  const edit = new KeywordEdit([], 3, (words) => reported.push(words));
  edit.begin();
  edit.type('通勤');
  // The word is added here, and `endEditing` must not report it a second time.
  edit.end();
  endEditing();
  expect(reported).toEqual([['通勤']]);
});
