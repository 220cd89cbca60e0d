import { plus, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { billKind } from '../billKinds';
import type { BillEditorStore } from './BillEditorStore';
import { goodsKeyOf } from './styleMap';

type Bill = Pick<
  BillEditorStore,
  'billType' | 'isOrder' | 'type' | 'originData' | 'details' | 'giftDetails'
>;

interface Entry {
  goodsItem: GoodsItem;
  /** Absent while nobody knows it. */
  stockNum?: number;
  /** Pieces that are picked and not on the bill yet. */
  picked?: number;
  /** How many more are to come; below 0 fewer. */
  change: number;
}

/** The pieces of the goods on the bill: taken, returned and given away. */
export function numOnBill(
  { details, giftDetails }: Pick<Bill, 'details' | 'giftDetails'>,
  { key }: GoodsItem,
) {
  const lines = [...details.values(), ...giftDetails.values()];
  return plus(0, ...lines.flatMap(({ goodsItem, num }) => (goodsItem.key === key ? num : [])));
}

/** The pieces that the saved bill moved already, for the books don't have them any more. */
function savedNum({ type, originData }: Bill, goodsKey: string) {
  if (type !== 'edit') return 0;
  const own = (originData?.details ?? []).filter((row) => goodsKeyOf(row) === goodsKey);
  return plus(0, ...own.map(({ num }) => Number(num) || 0));
}

/**
 * Whether a bill would take more pieces from the shop than it has. Taking fewer is always right.
 * Scanner, picker, grid and line editor ask here, as the server does at the end.
 */
export function exceedsStock(bill: Bill, { goodsItem, stockNum, picked = 0, change }: Entry) {
  const { stock } = billKind(bill.billType);
  const isChecked = stores.commonStore.checksStock && !bill.isOrder && stock !== 0;
  if (!isChecked || goodsItem.isServGoods || stockNum === undefined) return false;
  if (times(change, -stock) <= 0) return false;
  const after = plus(numOnBill(bill, goodsItem), picked, change);
  const left = plus(stockNum, times(savedNum(bill, goodsItem.key), -stock));
  return times(after, -stock) > Math.max(left, 0);
}
