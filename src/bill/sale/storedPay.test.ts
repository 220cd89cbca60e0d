import { expect, test } from 'vitest';
import { PayModeUtl } from '../payment/PayModeUtl';
import { GIFTS, PURSE, paymentOf, type Said } from '../payment/paymentOf';
import { PayMoneyRoundMode, PayType } from '../StoredPayRules';
import { maxStoredPay, type StoredPay, usableStoredPay } from './storedPay';

const typed: Omit<StoredPay, 'balance'> = {
  payMode: PayType.CustomAmount,
  payValue: 0,
  roundMode: 0,
};
const ratio = (payValue: number): typeof typed => ({
  payMode: PayType.ByReceivableRatio,
  payValue,
  roundMode: PayMoneyRoundMode.Floor,
});
const fixed = (payValue: number): typeof typed => ({
  ...typed,
  payMode: PayType.ByFixedAmount,
  payValue,
});

/** What 50 of principal and 30 of gift money pay where the shop wants them first. */
function shares(principal: typeof typed, gift: typeof typed, due: number, said: Said[] = []) {
  const usable = (pay: StoredPay) =>
    PayModeUtl.isDeduction(pay.payMode)
      ? usableStoredPay(pay, { due, priceScale: 2 })
      : pay.balance;
  const has = {
    [PURSE]: usable({ ...principal, balance: 50 }),
    [GIFTS]: usable({ ...gift, balance: 30 }),
  };
  return (first: string[]) => {
    const { gets } = paymentOf(said, { due, usual: 1, has, first });
    return [gets.get(PURSE) ?? 0, gets.get(GIFTS) ?? 0];
  };
}

const giftFirst = [GIFTS, PURSE];
const principalFirst = [PURSE, GIFTS];

test.each([
  ['gift money first, both typed', typed, typed, giftFirst, 60, [30, 30]],
  ['principal first, both typed', typed, typed, principalFirst, 60, [50, 10]],
  ['a share of gift money first', typed, ratio(25), giftFirst, 60, [45, 15]],
  ['what principal leaves is less than the share', typed, ratio(50), principalFirst, 60, [50, 10]],
  ['a fixed amount of principal before gift money', fixed(40), typed, principalFirst, 60, [40, 20]],
  ['two deductions share the bill', fixed(40), fixed(25), giftFirst, 60, [35, 25]],
  ['no more than the customer has', fixed(90), fixed(90), giftFirst, 200, [50, 30]],
  ['nothing is left of a bill paid by vouchers', typed, typed, giftFirst, 0, [0, 0]],
])('%s', (_reason, principal, gift, first, due, expected) => {
  expect(shares(principal, gift, due)(first)).toEqual(expected);
});

test.each<[string, Said[], number]>([
  ['a switch that is off takes nothing', [{ way: GIFTS, money: 0 }], 0],
  ['all of it is typed on an account', [{ way: 2, money: 100 }], 0],
  ['most of it is typed on an account', [{ way: 2, money: 90 }], 10],
  [
    'it is said after it was typed on an account',
    [
      { way: GIFTS, takes: 'most' },
      { way: 2, money: 100 },
    ],
    15,
  ],
])('a deduction gives way to what somebody says: %s', (_how, said, gift) => {
  expect(shares(typed, fixed(15), 100, said)([GIFTS])).toEqual([0, gift]);
});

test('a share is rounded down where the shop wants whole amounts', () => {
  const pay = { ...ratio(50), balance: 100 };
  expect(maxStoredPay(pay, { due: 99.9, priceScale: 2 })).toBe(49);
  const exact = { ...pay, roundMode: PayMoneyRoundMode.None };
  expect(maxStoredPay(exact, { due: 99.9, priceScale: 2 })).toBe(49.95);
});
