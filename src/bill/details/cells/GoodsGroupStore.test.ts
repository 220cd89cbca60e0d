import { expect, test } from 'vitest';
import { CommonStore } from '../../../core/CommonStore';
import { stores } from '../../../core/stores';
import type { BillFullLine } from '../BillFullRecord';
import { GoodsGroupStore, priceText } from './GoodsGroupStore';

test.each([
  ['a discount that was given', 107.1, 0.9, '¥119.00 × 90%'],
  ['no odd one where another price was agreed on', 115, undefined, '¥115.00'],
])('a style on a saved sale and its colours name %s', (_what, realPrice, share, text) => {
  stores.commonStore = new CommonStore();
  const line = { price: 119, realPrice } as BillFullLine;
  expect([new GoodsGroupStore([line]).totalDiscount, priceText(line)]).toEqual([share, text]);
});
