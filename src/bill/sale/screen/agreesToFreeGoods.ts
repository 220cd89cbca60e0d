import { t } from '../../../core/texts/i18n';
import { describeLine, warnOfLines } from '../../editorPage/returnWarning';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Goods that cost nothing and aren't a gift may just lack a price. */
export async function agreesToFreeGoods({ detailItems }: SaleEditorStore) {
  const free = detailItems.filter(
    ({ num, realPrice, goodsItem }) =>
      num > 0 && !realPrice && !goodsItem.isServGoods && !goodsItem.exchanged,
  );
  if (!free.length) return true;
  const lines = free.map((line) => describeLine(line, t('dress_code')));
  return warnOfLines(t('goodsCostNothing'), lines, true);
}
