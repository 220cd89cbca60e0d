import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import { salePriceType } from '../editor/salePriceType';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';

/** The price that the goods have on the bill: 0 for the purchase price, else the number of a sale price. */
export function priceTypeOf({ billType, goodsPriceType }: PickerEditorStore, goodsItem: GoodsItem) {
  if (billType === BillType.PURCHASE) return 0;
  const type = Number(goodsPriceType);
  return billKind(billType).isSold ? salePriceType(goodsItem, type) : type;
}

export function priceTypeName(priceType: number): string {
  if (priceType === 0) return t('purchasePrice');
  const type = stores.priceTypeStore.availablePriceList.find(
    ({ codeValue }) => String(codeValue) === String(priceType),
  );
  return (stores.commonStore.enableMultiplePrice && type?.codeName) || t('salePrice');
}

/** Bills that don't deal with money open their screens with the price type "none". */
export function seesPrice(store: PickerEditorStore, goodsItem: GoodsItem, priceType?: string) {
  const { billType, enableShowPrice } = store;
  const hasNone = billKind(billType).withoutPrices || enableShowPrice === false;
  if (priceType === 'none' || hasNone) return false;
  return (
    priceTypeOf(store, goodsItem) !== 0 || PermissionSvc.hasGeneralPermission(Generals.purprice)
  );
}

/** Goods have a special price for customers only. */
export const isOnOffer = ({ billType }: PickerEditorStore, { isSpecialPrice }: GoodsItem) =>
  isSpecialPrice && Boolean(billKind(billType).isSold);

/** Offers are for customers. An activity holds the price of what is taken, not of what comes back. */
export function mayEditPrice(store: PickerEditorStore, goodsItem: GoodsItem, num = 0) {
  if (!billKind(store.billType).isSold) return store.enableModifyPrice ?? true;
  return mayTypePrice(goodsItem) && !isHeldByOffer(store, goodsItem, num);
}

const mayTypePrice = ({ isSpecialPrice }: GoodsItem) =>
  !isSpecialPrice && PermissionSvc.hasPermission(Features.sale.modifyPrice);

const isHeldByOffer = ({ promotions }: PickerEditorStore, goodsItem: GoodsItem, num: number) =>
  num >= 0 && Boolean(promotions?.holdsPriceOf(goodsItem));

/** What it takes to type another price; nothing where that can be done, or the goods have a special one. */
export function heldPriceNote(store: PickerEditorStore, goodsItem: GoodsItem, num = 0) {
  if (!billKind(store.billType).isSold || goodsItem.isSpecialPrice) return undefined;
  if (!mayTypePrice(goodsItem)) return t('priceTakesRight');
  return isHeldByOffer(store, goodsItem, num) ? t('offerHoldsPrice') : undefined;
}
