// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { afterEditing, editingWith } from '../../../components/form/endEditing';
import { AppAlert } from '../../../components/popup/AppAlert';
import type { SaleEditorStore } from '../SaleEditorStore';
import { billDiscount } from './billDiscount';

vi.mock('../../../platform/afterPaint', () => ({ afterPaint: (work: () => void) => work() }));

test.each([
  ['80', undefined],
  ['49.9', '折扣不能低于50%，更低请找店长或老板'],
  ['806900000000026', '折扣不能高于1000%'],
  ['八折', '请输入数字'],
  [' ', '折扣不能为空'],
])('the discount "%s" is answered by %s', (text, refusal) => {
  const store = { minDiscount: 0.5 };
  expect(billDiscount.check(store as unknown as SaleEditorStore, text)).toBe(refusal);
});

test('the way to the payment waits for who is asked whether he means more than the price', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined as never);
  const store = { discount: 1, updateDiscount: vi.fn() };
  const stop = editingWith(() => billDiscount.change(store as never, '200'));
  const pay = vi.fn();
  afterEditing(pay);
  expect([alert.mock.calls.length, pay.mock.calls.length]).toEqual([1, 0]);
  alert.mock.lastCall?.[2]?.at(-1)?.onPress?.();
  await vi.waitFor(() => expect(pay).toHaveBeenCalledOnce());
  expect(store.updateDiscount).toHaveBeenCalledWith(2);
  stop();
});
