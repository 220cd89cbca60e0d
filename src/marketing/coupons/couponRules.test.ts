import dayjs from 'dayjs';
import { beforeAll, expect, test } from 'vitest';
import { openTestShop, openTestShopAs } from '../../bill/testShop';
import { i18n, type TextKey, updateLanguage } from '../../core/texts/i18n';
import { tenthsFromWritten, writtenTenths } from '../../core/texts/writtenDiscount';
import { CouponEffect, CouponGoodsRange, CouponKind, CouponSending } from './Coupon';
import { type CouponForm, newCouponForm } from './CouponForm';
import { checkInput } from './checkInput';
import { couponAction } from './couponAction';
import { couponFault } from './couponFault';

beforeAll(() => openTestShop());

const { moneyOff, discount } = CouponEffect;
const day = (days: number) => dayjs().add(days, 'day').format('YYYY-MM-DD');

test.each<
  [string, Partial<CouponForm>, CouponEffect, keyof CouponForm, string, TextKey | undefined]
>([
  ['no emoji in a name', {}, moneyOff, 'name', '夏日🌞', 'couponsNameNotAllow'],
  ['half a yuan is money', {}, moneyOff, 'useThreshold', '99.5', undefined],
  ['three decimals are not', {}, moneyOff, 'useThreshold', '99.555', 'inputLimitNumber'],
  ['a limit covers it', { discountAmount: '30' }, moneyOff, 'useThreshold', '20', 'dACantBiggerBA'],
  [
    'not below its limit',
    { useThreshold: '100' },
    moneyOff,
    'discountAmount',
    '600',
    'dACantBiggerBA',
  ],
  [
    'without limit much is fine',
    { type: 0, useThreshold: '100' },
    moneyOff,
    'discountAmount',
    '600',
    undefined,
  ],
  ['half a tenth', {}, discount, 'discountAmount', '0.5', undefined],
  ['the least discount', {}, discount, 'discountAmount', '9.9', undefined],
  ['8.0 is written 8', {}, discount, 'discountAmount', '8.0', 'inputLimitDiscountFloat'],
  ['10 is no discount', {}, discount, 'discountAmount', '10', 'inputLimitDiscountFloat'],
  ['whole days', {}, moneyOff, 'after', '1.5', 'please_enter_number'],
  ['2000 days at most', {}, moneyOff, 'after', '2001', 'validDaysLimit'],
  ['ten each at most', {}, moneyOff, 'getLimit', '11', 'inputIntNumLimitTip'],
  ['nothing to claim', {}, moneyOff, 'totalQuantity', '0', 'sendNumCantBeZero'],
])('typing: %s', (_reason, changes, execType, key, text, fault) => {
  expect(checkInput({ ...newCouponForm(0), ...changes }, execType, key, text)).toBe(fault);
});

test.each([
  ['en', '15', '14.5'],
  ['ja', '85', '8.55'],
  ['zh-Hans-CN', '8.5', '855'],
])('in %s the same discount is written %s', async (locale, written, wrong) => {
  const before = i18n.locale;
  await updateLanguage(locale);
  const fault = (text: string) => checkInput(newCouponForm(0), discount, 'discountAmount', text);
  const found = [fault(written), fault(wrong), tenthsFromWritten(written), writtenTenths('8.5')];
  await updateLanguage(before);
  expect(found).toEqual([undefined, 'inputLimitDiscountFloat', '8.5', written]);
});

const whole = { name: '券', useThreshold: '200', discountAmount: '30', after: '30' };
const dated = { ...whole, useDate: 0, startTime: day(0), endTime: day(1) };
const claimed = { ...whole, sendType: CouponSending.claimed };
const listed = { ...whole, goodsType: CouponGoodsRange.part };

test.each<[string, number, CouponEffect, Partial<CouponForm>, TextKey | undefined]>([
  ['nothing is missing', 0, moneyOff, whole, undefined],
  ['a name', 0, moneyOff, { ...whole, name: ' ' }, 'fillInCouponName'],
  ['a limit', 0, moneyOff, { ...whole, useThreshold: '' }, 'fillInOrderAmount'],
  ['no limit is needed', 0, moneyOff, { ...whole, type: 0, useThreshold: '' }, undefined],
  ['an amount', 0, moneyOff, { ...whole, discountAmount: '' }, 'setGiftsMoney'],
  ['a discount', 0, discount, { ...whole, discountAmount: '' }, 'fillInDiscountValue'],
  [
    '600 off from 100, typed before the limit came back',
    0,
    moneyOff,
    { ...whole, discountAmount: '600' },
    'dACantBiggerBA',
  ],
  ['days', 0, moneyOff, { ...whole, after: '' }, 'inputTermOfValidity'],
  ['dates are enough', 0, moneyOff, { ...dated, after: '' }, undefined],
  ['ends before it starts', 0, moneyOff, { ...dated, startTime: day(3) }, 'scoreMultipleSETimeTip'],
  ['is over', 0, moneyOff, { ...dated, startTime: day(-3), endTime: day(-1) }, 'couponsSETimeTip'],
  ['goods', 0, moneyOff, listed, 'goodsNotNull'],
  ['a filter finds them', 0, moneyOff, { ...listed, spuRangeParam: { classId: 1 } }, undefined],
  ['a way to customers', 0, moneyOff, { ...whole, sendType: 0 }, 'selDistributionForm'],
  ['a number to claim', 0, moneyOff, claimed, 'inputCouponsTotalNumber'],
  [
    'a birthday coupon needs no name',
    CouponKind.birthday,
    moneyOff,
    { ...whole, name: '' },
    undefined,
  ],
  [
    'but days, unless it holds around the birthday',
    CouponKind.birthday,
    moneyOff,
    { ...whole, after: '' },
    'inputTermOfValidity',
  ],
  [
    'which needs none',
    CouponKind.birthday,
    moneyOff,
    { ...whole, after: '', effectPeriodType: 3 },
    undefined,
  ],
  [
    'a new customer’s needs days',
    CouponKind.newCustomer,
    moneyOff,
    { ...whole, after: '' },
    'inputTermOfValidity',
  ],
])('saving: %s', (_reason, couponsType, execType, changes, fault) => {
  const form = { ...newCouponForm(couponsType), ...changes };
  expect(couponFault(form, couponsType, execType)).toBe(fault);
});

test.each<[string, number, number, boolean, string | undefined, boolean?]>([
  ['in force', 0, 1, false, 'copy'],
  ['for some goods', 0, 3, false, 'addGoods'],
  ['yet to come', 1, 1, false, undefined],
  ['stopped', 2, 3, false, 'copy'],
  ['over, so that it takes no more goods', 3, 3, false, 'copy'],
  ['opened where customers are cared for', 0, 3, true, 'stop'],
  ['and stopped there', 2, 1, true, 'copy'],
  ['another shop’s, for some goods', 0, 3, false, 'copy', false],
  ['another shop’s, where customers are cared for', 0, 1, true, 'copy', false],
])(
  'the page of a coupon that is %s offers what can be done',
  (_case, flag, spuRange, isCare, deed, mayChange) => {
    expect(couponAction({ flag, spuRange, mayChange }, isCare)?.deed).toBe(deed);
  },
);

test('a clerk, who only gives coupons out, is offered none of it', async () => {
  await openTestShopAs('13800000003');
  expect(couponAction({ flag: 0, spuRange: 1 })).toBeUndefined();
  expect(couponAction({ flag: 0, spuRange: 1 }, true)).toBeUndefined();
});
