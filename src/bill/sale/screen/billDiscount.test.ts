import { expect, test } from 'vitest';
import type { SaleEditorStore } from '../SaleEditorStore';
import { billDiscount } from './billDiscount';

test.each([
  ['80', undefined],
  ['49.9', '折扣不能低于50%'],
  ['806900000000026', '折扣不能高于1000%'],
  ['八折', '请输入数字'],
  [' ', '折扣不能为空'],
])('the discount "%s" is answered by %s', (text, refusal) => {
  expect(billDiscount.check({ minDiscount: 0.5 } as SaleEditorStore, text)).toBe(refusal);
});
