/*
 * Checks how pieces are spread over colours and sizes: a store is built from a total and its
 * specs, numbers are typed, and confirm hands the rows to a mock. The second half feeds the
 * confirmed rows into a fresh store.
 */
import '../../../core/saving/watchChanges';
import { beforeAll, expect, test, vi } from 'vitest';
import { CommonStore } from '../../../core/CommonStore';
import { stores } from '../../../core/stores';
import { GoodsScanInvAllocationStore } from './GoodsScanInvAllocationStore';

const spec = (codeValue: number, name: string) => ({ codeValue, name, codeName: name });
const [red, blue, m] = [spec(1, '红色'), spec(2, '蓝色'), spec(7, 'M')];

beforeAll(() => {
  stores.commonStore = new CommonStore();
});

test('everything goes to a single colour and size; several start at 0 and must add up', () => {
  const onAllocationCompleted = vi.fn();
  const given = { totalInvNum: 12, onAllocationCompleted };
  const single = new GoodsScanInvAllocationStore({ ...given, colors: [red], sizes: [m] });
  expect(single.hasChanges).toBe(false);
  single.confirm();
  const whole = { colorId: 1, sizeId: 7, color: '红色', size: 'M', stockNum: 12 };
  expect(onAllocationCompleted).toHaveBeenLastCalledWith([whole]);

  const store = new GoodsScanInvAllocationStore({ ...given, colors: [red, blue], sizes: [m] });
  expect(store.numbers.sumOf()).toBe(0);
  store.numbers.change(5, red, m);
  // Only 5 of the 12 pieces are placed, so confirm throws before it calls the mock, and the store
  // can still be corrected.
  expect(() => store.confirm()).toThrow();
  store.numbers.change(7, blue, m);
  store.confirm();
  const split = onAllocationCompleted.mock.lastCall?.[0];
  expect(split.map(({ stockNum }: { stockNum: number }) => stockNum)).toEqual([5, 7]);
  // A successful confirm sets isDone, which hides the changes that the rows still hold.
  expect(store.hasChanges).toBe(false);

  const again = { ...given, colors: [red, blue], sizes: [m], invAllocation: split };
  expect(new GoodsScanInvAllocationStore(again).numbers.numOf(blue, m)).toBe(7);
});
