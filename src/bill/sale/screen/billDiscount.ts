import { askAboutEntry } from '../../../components/form/endEditing';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { Toast } from '../../../components/popup/Toast';
import { discountFrom, discountIn } from '../../../core/numbers/discount';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { shortFigure } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { writtenPercent } from '../../../core/texts/writtenDiscount';
import type { SaleEditorStore } from '../SaleEditorStore';

/** A code that is scanned while the field has the focus isn't a discount. */
const MAX_PERCENT = 1000;

/** The discount of the whole bill as users type it: "80" leaves 80%. */
export const billDiscount = {
  /** Goods that keep their prices have none, though the next ones get it. */
  percent: (store: SaleEditorStore) =>
    billDiscount.isForNewGoods(store) ? 100 : discountIn('percent', store.discount),

  isForNewGoods: ({ discount, prices }: SaleEditorStore) => discount !== 1 && prices.lackDiscount,

  /** Says why the discount can't be given, if it can't. */
  check(store: SaleEditorStore, text: string) {
    const { minDiscount } = store;
    if (!text.trim()) return t('discountCantBeNull');
    if (!NumberUtl.isNumber(text) || Number(text) < 0) return t('pleaseInputNumber');
    if (Number(text) > MAX_PERCENT) return t('discountTooHigh', { n: MAX_PERCENT });
    const rate = discountFrom('percent', text);
    if (rate < minDiscount) {
      return t('discountLimit', {
        n: shortFigure(writtenPercent(discountIn('percent', minDiscount))),
      });
    }
    return undefined;
  },

  /** Answers whether it was taken: more than the whole price is mostly a slip of the finger. */
  async change(store: SaleEditorStore, text: string) {
    if (Number(text) > 100 && Number(text) !== billDiscount.percent(store)) {
      const message = t('discountAboveWhole', { n: text });
      const ask = () => asyncConfirmAlert({ message, showCancelBtn: true });
      if (!(await askAboutEntry(ask))) return false;
    }
    const former = store.discount;
    const rate = discountFrom('percent', text);
    store.updateDiscount(rate);
    if (store.discount !== former) {
      store.tracking.trackSaleFeatureApply(
        'bill_discount',
        Number(text) === 100 ? 'cancel' : 'manual',
      );
    }
    const note = billDiscount.noteOn(store, rate);
    if (note) Toast.show(note);
    return true;
  },

  /** Why what was typed isn't what the field shows. */
  noteOn(store: SaleEditorStore, rate: number) {
    const { discount } = store;
    if (discount < rate) {
      const n = shortFigure(writtenPercent(discountIn('percent', discount)));
      return t('betterDiscountStays', { n });
    }
    return billDiscount.isForNewGoods(store) ? t('discountForNewGoods') : undefined;
  },
};
