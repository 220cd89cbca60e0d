import { AppAlert } from '../../../components/popup/AppAlert';
import { t } from '../../../core/texts/i18n';
import { describeLine } from '../../editorPage/returnWarning';
import type { SaleEditor } from './SaleEditor';
import { openLine } from './saleLine';

/** Goods that cost nothing and aren't a gift may just lack a price: what is typed for them as payment would be change. */
export async function agreesToFreeGoods(editor: SaleEditor) {
  const free = editor.store.detailItems.filter(
    ({ num, realPrice, goodsItem }) =>
      num > 0 && !realPrice && !goodsItem.isServGoods && !goodsItem.exchanged,
  );
  if (!free.length) return true;
  const lines = free.map((line) => describeLine(line, t('dress_code')));
  return new Promise<boolean>((resolve) => {
    const stop = () => resolve(false);
    const enterPrice = () => {
      openLine(editor, free[0]);
      stop();
    };
    const buttons = [
      { text: t('continue'), onPress: () => resolve(true) },
      { text: t('To maintain'), onPress: enterPrice },
    ];
    const message = [t('goodsCostNothing'), ...lines].join('\n');
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed: stop });
  });
}
