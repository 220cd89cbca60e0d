import { expect, test } from 'vitest';
import { nameFault } from './nameFault';

test.each([
  ['as many Chinese characters as there may be', '羊绒大衣护理全年套餐', 10, undefined],
  ['one more', '新会员周年庆大酬宾券', 9, '名称不超过9个字'],
  ['a few with the amount that counts', '新会员满200减30', 9, undefined],
  ['letters, which say less', 'Winter coats, ten cleanings', 10, undefined],
])('a name of %s', (_reason, name, characters, fault) => {
  expect(nameFault(name, characters)).toBe(fault);
});
