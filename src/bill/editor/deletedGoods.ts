import { GoodsSvc } from '../../db/GoodsSvc';
import type { BillLinesStore } from './BillLinesStore';

/** The names of the goods on a bill that the shop has deleted. */
export async function deletedGoods({ SPUDetails, giftSPUDetails }: BillLinesStore) {
  const styles = new Map([...SPUDetails, ...giftSPUDetails]);
  const known = await GoodsSvc.checkContainSpuItemWithSPUDs([...styles.keys()]);
  for (const { id } of known) styles.delete(String(id));
  return Array.from(styles.values(), ({ goodsItem }) => goodsItem.name || goodsItem.code);
}
