import { expect, test } from 'vitest';
import { contactIn } from './contactIn';

const PLACE = '广东省广州市海珠区新港西路135号2栋301';

test.each([
  ['name, number, address', `林小雨 13826471935 ${PLACE}`, '林小雨', PLACE],
  ['of somebody who is called like a road', `王小路 13826471935 ${PLACE}`, '王小路', PLACE],
  ['without blanks', `林小雨13826471935${PLACE}`, '林小雨', PLACE],
  ['the address first', `${PLACE}，林小雨，138-2647-1935`, '林小雨', PLACE],
  [
    'as an online shop copies it',
    `收货人: 林小雨\n手机号码: 13826471935\n所在地区: 广东省广州市海珠区\n详细地址: 新港西路135号`,
    '林小雨',
    '广东省广州市海珠区 新港西路135号',
  ],
  [
    'with places apart and a postcode',
    '林小雨 138 2647 1935 广东省 广州市 海珠区 新港西路135号 510000',
    '林小雨',
    '广东省 广州市 海珠区 新港西路135号 510000',
  ],
])('a pasted text is split: %s', (_case, text, contactName, detailAddress) => {
  expect(contactIn(text)).toEqual({ contactName, contactPhone: '13826471935', detailAddress });
});

test('abroad a name has blanks, and an address its lines', () => {
  expect(contactIn('Ana García\n612345678\nCalle Mayor 3, 2º\n28013 Madrid')).toEqual({
    contactName: 'Ana García',
    contactPhone: '612345678',
    detailAddress: 'Calle Mayor 3, 2º, 28013 Madrid',
  });
});

test.each(['林小雨', '13826471935', '138 2647 1935', PLACE, '李阿姨 13826471935', ''])(
  '%s stays in its field',
  (text) => {
    expect(contactIn(text)).toBeUndefined();
  },
);
