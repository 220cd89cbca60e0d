import { expect, test } from 'vitest';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { payKeyText } from './payKeyText';

test.each([
  ['goods are paid', 100, false, '收款'],
  ['a changed sale costs less than was paid', -15, false, '退款'],
  ['goods come back', 100, true, '退款'],
  ['less comes back than was paid out', -15, true, '收款'],
  ['no money changes hands', 0, false, '保存'],
])('the key that ends a payment says what it does: %s', (_case, handedOver, isReturn, says) => {
  const bill = { isReturn } as BillPayingScreenStore['bill'];
  expect(payKeyText({ handedOver, bill })).toBe(says);
});
