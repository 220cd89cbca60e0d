/*
 * Runs `exceedsStock` on a table of cases: kind of bill, stock, pieces before and after, and
 * whether the change is refused. The bill itself has no lines; the pieces before go in as `picked`
 * and the difference as `change`. A last column, where there is one, replaces fields of the plain
 * new bill.
 */
import { expect, test } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { BillType } from '../BillType';
import type { BillFullMain } from '../details/BillFullRecord';
import { BillModel } from './BillModel';
import { exceedsStock } from './exceedsStock';

const shirt = new GoodsItem({ spuID: 1, colorID: 2, sizeID: 3 });
const { SALE, PURCHASE, TRANSFERS, APPLY } = BillType;

/**
 * The ids are those of `shirt`, so that the saved row and the goods have the same key.
 */
function savedBill(num: number) {
  const bill = new BillModel({ id: 9 } as BillFullMain);
  bill.details = [{ tenantSpuId: 1, colorId: 2, sizeId: 3, num }];
  return { type: 'edit' as const, originData: bill };
}

// A saved sale of 2 with 1 left in stock allows 1 + 2 = 3 pieces, so 3 pass and 4 don't. A saved
// purchase works the other way: 5 in stock less the 5 it brought leave 0, so not even one can go
// back.
test.each([
  ['the last pieces can be sold', SALE, 3, 0, 3, false],
  ['more than there are cannot', SALE, 3, 0, 4, true],
  ['fewer is always right', SALE, 3, 5, 4, false],
  ['returned goods come in', SALE, 0, 0, -2, false],
  ['books below 0 allow no piece', SALE, -1, 0, 1, true],
  ['but taking one off is allowed', SALE, -1, 1, 0, false],
  ['other shops get no more than there are', TRANSFERS, 1, 0, 2, true],
  ['goods to ask for needn’t be here', APPLY, 0, 0, 9, false],
  ['goods are bought without stock', PURCHASE, 0, 0, 9, false],
  ['all of them can go back to the supplier', PURCHASE, 5, 2, -5, false],
  ['but no more', PURCHASE, 5, 2, -6, true],
  ['nothing goes back from books below 0', PURCHASE, -2, 0, -1, true],
  ['an unknown stock refuses nobody', SALE, undefined, 0, 9, false],
  ['what the saved sale took is there for it', SALE, 1, 2, 3, false, savedBill(2)],
  ['and no more than that', SALE, 1, 2, 4, true, savedBill(2)],
  ['what the saved purchase brought doesn’t count', PURCHASE, 5, 5, -1, true, savedBill(5)],
  ['orders take nothing yet', SALE, 0, 0, 9, false, { isOrder: true }],
])('%s', (_reason, billType, stockNum, from, to, isRefused, fields?: object) => {
  stores.commonStore = Object.assign(new CommonStore(), { invinoutChecknum: true });
  const lines = { details: new Map(), giftDetails: new Map() };
  const plain = { billType, isOrder: false, type: 'add' as const, originData: null };
  const entry = { goodsItem: shirt, stockNum, picked: from, change: to - from };
  expect(exceedsStock({ ...lines, ...plain, ...fields }, entry)).toBe(isRefused);
});
