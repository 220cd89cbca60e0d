import { expect, test } from 'vitest';
import { PayMode, PayMoneyRoundMode, PayPriority, PayType } from '../StoredPayRules';
import { maxStoredPay, type StoredPay, shareStoredMoney } from './storedPay';

const typed = { payMode: PayType.CustomAmount, payValue: 0, roundMode: 0, isOn: false };
const ratio = (payValue: number, isOn = true) => ({
  payMode: PayType.ByReceivableRatio,
  payValue,
  isOn,
  roundMode: PayMoneyRoundMode.Floor,
});
const fixed = (payValue: number) => ({
  ...typed,
  payMode: PayType.ByFixedAmount,
  payValue,
  isOn: true,
});

const { Gift, StoreValue } = PayPriority;

test.each([
  ['gift money first, both typed', typed, typed, Gift, 60, [30, 30]],
  ['principal first, both typed', typed, typed, StoreValue, 60, [50, 10]],
  ['a share of gift money first', typed, ratio(25), Gift, 60, [45, 15]],
  ['what principal leaves is less than the share', typed, ratio(50), StoreValue, 60, [50, 10]],
  ['a switch that is off takes nothing', typed, ratio(50, false), Gift, 60, [50, 0]],
  [
    'a fixed amount of principal before typed gift money',
    fixed(40),
    typed,
    StoreValue,
    60,
    [40, 20],
  ],
  ['two deductions share the bill', fixed(40), fixed(25), Gift, 60, [35, 25]],
  ['no more than the customer has', fixed(90), fixed(90), Gift, 200, [50, 30]],
  ['nothing is left of a bill paid by vouchers', typed, typed, Gift, 0, [0, 0]],
])('%s', (_reason, principal, gift, payPriority, due, [principalMoney, giftMoney]) => {
  const shares = shareStoredMoney({
    rule: { payMode: PayMode.SeparatePay, payPriority },
    principal: { ...principal, balance: 50 } as StoredPay,
    gift: { ...gift, balance: 30 } as StoredPay,
    isFirst: true,
    due,
    priceScale: 2,
  });
  expect(shares).toEqual({ principal: principalMoney, gift: giftMoney });
});

test.each([
  [PayMode.MergePay, true, [80, 0]],
  [PayMode.Unopened, true, [80, 0]],
  [PayMode.MergePay, false, [0, 0]],
  [PayMode.SeparatePay, false, [0, 15]],
])('pay mode %i with stored money first: %s', (payMode, isFirst, [principal, gift]) => {
  const shares = shareStoredMoney({
    rule: { payMode, payPriority: Gift },
    principal: { ...typed, balance: 50 },
    gift: { ...fixed(15), balance: 30 },
    isFirst,
    due: 100,
    priceScale: 2,
  });
  expect(shares).toEqual({ principal, gift });
});

test.each([
  ['all of it typed on an account', 100, 0],
  ['most of it', 90, 10],
  ['the deduction switched on afterwards', 0, 15],
])('a deduction gives way to what was typed: %s', (_how, beside, gift) => {
  const shares = shareStoredMoney({
    rule: { payMode: PayMode.SeparatePay, payPriority: Gift },
    principal: { ...typed, balance: 0 },
    gift: { ...fixed(15), balance: 30, beside },
    isFirst: true,
    due: 100,
    priceScale: 2,
  });
  expect(shares.gift).toBe(gift);
});

test('a share is rounded down where the shop wants whole amounts', () => {
  const pay = { ...ratio(50), balance: 100 };
  expect(maxStoredPay(pay, { due: 99.9, priceScale: 2 })).toBe(49);
  const exact = { ...pay, roundMode: PayMoneyRoundMode.None };
  expect(maxStoredPay(exact, { due: 99.9, priceScale: 2 })).toBe(49.95);
});
