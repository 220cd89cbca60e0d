import { AppAlert } from '../../../components/popup/AppAlert';
import { t } from '../../../core/texts/i18n';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import { describeLine } from '../../editorPage/returnWarning';
import { mayEditPrice } from '../../grid/goodsPrice';
import type { SaleEditor } from './SaleEditor';
import { openLine } from './saleLine';

/** Goods that cost nothing and aren't a gift may just lack a price: what is typed for them as payment would be change. */
export async function agreesToFreeGoods(editor: SaleEditor) {
  const { store } = editor;
  const free = store.detailItems.filter(
    ({ num, realPrice, goodsItem }) =>
      num > 0 && !realPrice && !goodsItem.isServGoods && !goodsItem.exchanged,
  );
  if (!free.length) return true;
  const lines = free.map((line) => describeLine(line, t('dress_code')));
  const unpriced = free.find(({ goodsItem, num }) => mayEditPrice(store, goodsItem, num));
  return new Promise<boolean>((resolve) => {
    const stop = () => resolve(false);
    const enterPrice = (line: BillDetailItem) => {
      openLine(editor, line);
      stop();
    };
    const buttons = [
      { text: t('continue'), onPress: () => resolve(true) },
      unpriced
        ? { text: t('To maintain'), onPress: () => enterPrice(unpriced) }
        : { text: t('cancel'), onPress: stop },
    ];
    const message = [t('goodsCostNothing'), ...lines].join('\n');
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed: stop });
  });
}
