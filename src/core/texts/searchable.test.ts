import { expect, test } from 'vitest';
import { searchFor } from './searchable';

test.each([
  ['+7 903 123-45-67', '89031234567'],
  ['8 (903) 123-45-67', '+79031234567'],
  ['07700900123', '+447700900123'],
  ['+8613800138000', '13800138000'],
  ['13800138000', '+8613800138000'],
  ['12-34567', '12-34567'],
  ['139-1188-4722', '13911884722'],
  ['ab12', 'AB-12'],
  ['202401 38', 'Jeans 38, 202401'],
  ['06 12 34 56 78', '+33612345678'],
  ['strasse lukasz', 'Łukasz, Lange Straße'],
  ['o’neil', "O'Neil"],
  ["women's", 'Women’s dress'],
  ['nunez jose ', 'José Núñez'],
  ['佐藤幸恵', '佐藤　幸恵'],
  ['佐藤 幸恵', '佐藤幸恵'],
  ['สมชายใจดี', 'สมชาย ใจดี'],
])('who types %s finds %s', (typed, text) => {
  expect(searchFor(typed)(text)).toBe(true);
});
