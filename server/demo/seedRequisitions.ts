import type { Rec } from '../core/records/record';
import type { Till } from './till';

/** Two shops ask each other for goods: some wait, some were sent in part and all of one is on its way. */
export function seedRequisitions(
  [first, second]: Rec<'shop'>[],
  { send, skus }: Pick<Till, 'send' | 'skus'>,
) {
  const goods = (nums: number[]) =>
    nums.map((num, index) => {
      const { tenantSpuId, colorId, sizeId } = skus[80 + index * 15];
      return { tenantSpuId, colorId, sizeId, num };
    });
  const ask = (who: Rec<'shop'>, whom: Rec<'shop'>, nums: number[]): number =>
    send(who, 'vx-inv-askBill-saveBill', { targetShopId: whom.id, billDetails: goods(nums) }).val;

  const answer = (who: Rec<'shop'>, whom: Rec<'shop'>, askBillId: number) =>
    send(who, 'vx-inv-move-out-bill-saveFromAskSum', {
      hashKey: `demo requisition ${askBillId}`,
      askBillIds: [askBillId],
      main: { srcType: 2 },
      details: goods([1, 1]).map((line) => ({ ...line, otherShopId: whom.id })),
    });

  answer(first, second, ask(second, first, [2, 1]));
  answer(second, first, ask(first, second, [1, 1]));
  ask(second, first, [3, 2, 1]);
  ask(second, first, [1, 4]);
  ask(first, second, [2, 2]);
}
