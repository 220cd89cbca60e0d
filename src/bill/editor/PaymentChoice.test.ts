/*
 * Passes payment choices kept in the older form, as accounts and stored money, through `saidOf`
 * and then `paymentOf`, and checks that a bill of 100 is still split as it was.
 */
import { expect, test } from 'vitest';
import { type PaidBill, PURSE, paymentOf } from '../payment/paymentOf';
import { saidOf } from './PaymentChoice';

const CASH = 1;
const CARD = 2;
const LATER = -1;
const bill: PaidBill = { due: 100, usual: CASH, cash: [CASH], has: { [PURSE]: 300 } };

/**
 * Stored money pays at most `most`, and no more than the bill leaves after `beside`: 300 and 20
 * give min(300, 100 - 20) = 80. With 0 beside, `most` alone is the limit.
 */
const stored = (most: number, beside: number) => ({
  typed: [[16, most, beside]] as [number, number, number][],
  isPrincipalOn: false,
  isGiftOn: false,
});

// What tills of before have kept with bills that were put aside.
test.each([
  [
    'her own money beside cash',
    { accounts: { typed: [[CASH, 20]], restOn: LATER }, stored: stored(300, 20) },
    { [CASH]: 20, [PURSE]: 80 },
  ],
  [
    'her own money beside cash that a tap has brought to a card since',
    { accounts: { typed: [], restOn: CARD }, stored: stored(300, 50) },
    { [CARD]: 50, [PURSE]: 50 },
  ],
  [
    'a part of her own money',
    { accounts: { typed: [], restOn: CARD }, stored: stored(30, 0) },
    { [CARD]: 70, [PURSE]: 30 },
  ],
])('a bill that an older till has put aside is paid as it was: %s', (_what, choice, paid) => {
  const { gets } = paymentOf(saidOf({ due: 100, ...choice } as never), bill);
  expect(Object.fromEntries(gets)).toMatchObject(paid);
});
