import { type TextKey, t } from '../core/texts/i18n';

const editors: Record<string, TextKey> = {
  TouchStickerEdit: 'finishStickerFirst',
  SaleBillEditor: 'finishBillFirst',
  GoodsAddScreenV2: 'finishBillFirst',
  GoodsAddView: 'finishBillFirst',
  GoodsEditScreen: 'finishGoodsFirst',
  CommonActEditScreen: 'finishActivityFirst',
  BuyXFreeYActEditScreen: 'finishActivityFirst',
  CountLimitActEditScreen: 'finishActivityFirst',
  FullReductionEditor: 'finishActivityFirst',
  TLDiscountActEditor: 'finishActivityFirst',
  CouponsEditorScreen: 'finishCouponFirst',
  ProviderPriceRateEditScreen: 'finishSupplierPriceFirst',
  UnitEditScreen: 'finishUnitFirst',
};

/** Why something can't be done while a page has unsaved work. Without a page nobody knows why. */
export function refusalReason(routeName?: string): string {
  if (!routeName) return t('notOnThisPage');
  return t(editors[routeName] ?? 'finishEditingFirst');
}
