import { discountFrom, discountIn } from '../../../core/discount';
import { t } from '../../../core/i18n';
import { NumberUtl } from '../../../core/NumberUtl';
import type { SaleEditorStore } from '../SaleEditorStore';

/** A code that is scanned while the field has the focus isn't a discount. */
const MAX_PERCENT = 1000;

/** The discount of the whole bill as users type it: "80" leaves 80%. */
export const billDiscount = {
  percent: (store: SaleEditorStore) => discountIn('percent', store.discount),

  /** Says why the discount can't be given, if it can't. */
  check({ minDiscount }: SaleEditorStore, text: string) {
    if (!text.trim()) return t('discountCantBeNull');
    if (!NumberUtl.isNumber(text) || Number(text) < 0) return t('pleaseInputNumber');
    if (Number(text) > MAX_PERCENT) return t('discountTooHigh', { n: MAX_PERCENT });
    const isTooLow = minDiscount > 0 && discountFrom('percent', text) < minDiscount;
    return isTooLow ? t('discountLimit', { n: discountIn('percent', minDiscount) }) : undefined;
  },

  change(store: SaleEditorStore, text: string) {
    const former = store.discount;
    store.updateDiscount(text);
    if (store.discount === former) return;
    store.trackSaleFeatureApply('bill_discount', Number(text) === 100 ? 'cancel' : 'manual');
  },
};
