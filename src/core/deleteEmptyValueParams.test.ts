import { expect, test } from 'vitest';
import { deleteEmptyValueParams } from './deleteEmptyValueParams';

test('empty values go, what holds others stays', () => {
  const params = {
    num: 0,
    text: '',
    isOn: false,
    blank: ' ',
    none: null,
    inner: { text: '' },
    list: [1, 0, 2],
  };
  expect(deleteEmptyValueParams(params)).toBe(params);
  expect(JSON.stringify(params)).toBe('{"blank":" ","none":null,"inner":{},"list":[1,null,2]}');
});
