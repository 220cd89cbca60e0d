import { expect, test } from 'vitest';
import type { Coupon } from './Coupon';
import { couponPeriod } from './couponTerms';
import { channelText, getUsageStatusProps, transBillInfo } from './held/heldCouponTexts';

const fixed = { effectiveDate: '2026-12-24 00:00:00', expiresDate: '2027-01-03 23:59:59' };

test.each<[string, Partial<Coupon>]>([
  ['领取后30天内有效', { effectPeriodType: 1, receiveEffectPeriod: 30 }],
  [
    '领取后2个月内有效',
    { effectPeriodType: 1, receiveEffectPeriod: 2, receiveEffectPeriodUnit: 1 },
  ],
  ['领取后5天内有效', { effectPeriodType: 1, receiveEffectPeriod: 5, receiveEffectPeriodUnit: 9 }],
  ['生日当周有效', { effectPeriodType: 3, receiveEffectPeriodUnit: 4 }],
  ['', { effectPeriodType: 3, receiveEffectPeriodUnit: 3 }],
  ['2026-12-24 ~ 2027-01-03', { effectPeriodType: 0, ...fixed }],
])('the card says when a coupon is valid: %s', (text, coupon) => {
  expect(couponPeriod(coupon as Coupon)).toBe(text);
});

test.each([
  [1112, 1, '销售单送券', ''],
  [1112, -1, '销售单送券', '已作废'],
  [1200, 1, '订单送券', ''],
  [7100, 1, '充值单送券', ''],
  [5000, 1, undefined, ''],
])('of a bill of type %i with state %i it says %s', (billType, billFlag, kind, state) => {
  expect(transBillInfo({ billType, billFlag })).toMatchObject({ billType: kind, billFlag: state });
});

test('a coupon that is just paying has no tag, and one of an unknown origin no words for it', () => {
  expect([getUsageStatusProps(2), channelText(99)]).toEqual([{}, '']);
  expect(getUsageStatusProps(3)).toMatchObject({ i18nKey: 'used', color: '#FF5500' });
});
