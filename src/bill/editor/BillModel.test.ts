/*
 * Checks that loading a full bill puts its last online payment, refunded or not, on the head.
 */
import { expect, test } from 'vitest';
import type { BillFullRecord } from '../details/BillFullRecord';
import { BillModel } from './BillModel';

// The cash entry comes last but is skipped, so givenBack supplies 50 and flag 2, and type 16640
// converts to 256.
test('the head of a loaded bill tells its last online payment, also when that went back', () => {
  const paid = { typeId: 16640, accountId: 5, money: 100, payFlag: 1, tallyType: 2 };
  const cash = { typeId: 1, accountId: 6, money: 20, payFlag: 1, tallyType: 1 };
  const givenBack = { ...paid, money: 50, payFlag: 2 };
  const bill = new BillModel({ id: 1 } as BillFullRecord['main']);
  bill.applyDetail({ main: { id: 1 }, payways: [paid, givenBack, cash] } as BillFullRecord);
  expect(bill.main).toMatchObject({ onlinePayMoney: 50, onlinePayFlag: 2, onlinePayType: 256 });
});
