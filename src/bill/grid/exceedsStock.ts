import { plus, times } from '../../core/DecimalMath';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { BillType } from '../BillType';
import { goodsKeyOf } from '../editor/styleMap';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';

type Bill = Pick<PickerEditorStore, 'billType' | 'isOrder' | 'type' | 'originData'>;
type Lines = Pick<PickerEditorStore, 'details' | 'giftDetails' | 'detailsKey'>;

interface Entry {
  goodsItem: GoodsItem;
  /** Absent while nobody knows it. */
  stockNum?: number;
  /** The pieces on the bill before and after the entry. */
  from: number;
  to: number;
}

const OUTGOING: BillType[] = [BillType.SALE, BillType.TRANSFERS];

/** The pieces of the goods on the bill: taken, returned and given away. */
export function numOnBill(bill: Lines, goodsItem: GoodsItem) {
  const keys = [1, -1].map((num) => bill.detailsKey(goodsItem, num));
  const lines = keys.flatMap((key) => [bill.details.get(key), bill.giftDetails.get(key)]);
  return plus(0, ...lines.map((line) => line?.num ?? 0));
}

/** The pieces that the saved bill moved already, for the books don't have them any more. */
function savedNum({ type, originData }: Bill, goodsKey: string) {
  if (type !== 'edit') return 0;
  const own = (originData?.details ?? []).filter((row: Json) => goodsKeyOf(row) === goodsKey);
  return plus(0, ...own.map(({ num }) => Number(num) || 0));
}

/** Whether a bill would take more pieces from the shop than it has. Taking fewer is always right. */
export function exceedsStock(bill: Bill, { goodsItem, stockNum, from, to }: Entry) {
  const isChecked = stores.commonStore.invinoutChecknum;
  if (!isChecked || bill.isOrder || goodsItem.isServGoods || stockNum === undefined) return false;
  const sign = OUTGOING.includes(bill.billType) ? 1 : -1;
  if (times(to, sign) <= times(from, sign)) return false;
  const left = plus(stockNum, times(savedNum(bill, goodsItem.key), sign));
  return times(to, sign) > Math.max(left, 0);
}
