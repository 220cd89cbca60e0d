import { expect, test } from 'vitest';
import { couponCountFault } from './askCouponCount';

test.each(['1', '99'])('%s coupons can be given', (text) => {
  expect(couponCountFault(text)).toBeUndefined();
});

test.each(['0', '100', '-1', '2.5', 'x', ''])('"%s" is no number of coupons', (text) => {
  expect(couponCountFault(text)).toBe('请输入1到99的整数');
});
