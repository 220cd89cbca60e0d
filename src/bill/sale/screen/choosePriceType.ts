import { ActionSheet } from '../../../components/popup/ActionSheet';
import { Toast } from '../../../components/popup/Toast';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { SaleEditorStore } from '../SaleEditorStore';
import { usablePriceTypes } from './usablePriceTypes';

/** Sells the whole bill at another of the shop's prices. What the customer paid last still counts. */
export async function changePriceType(store: SaleEditorStore, code: number | string) {
  const former = store.goodsPriceType;
  const agreed = store.prices.agreedLines(true);
  store.setPriceType(code, agreed);
  if (store.goodsPriceType !== former) store.tracking.trackSaleFeatureApply('price_type', 'manual');
  if (!stores.commonStore.enableLastPrice) return;
  const lines = [...store.detailItems, ...store.unConfirmDetailsItems];
  if (lines.some(({ goodsItem }) => Number(goodsItem.lastPrice))) Toast.show(t('holdLastPriceTip'));
  await store.prices.loadLastPrices(undefined, agreed).catch(() => undefined);
  store.prices.renew([], agreed);
}

export async function choosePriceType(store: SaleEditorStore) {
  store.tracking.trackSaleFeatureOpen('price_type', 'manual');
  const { priceTypeStore } = stores;
  const choose = () => {
    const types = usablePriceTypes();
    const options = types.map(({ codeName }) => codeName);
    ActionSheet.showActionSheetWithOptions({ options, cancelText: t('cancel') }, (index) =>
      changePriceType(store, types[index].codeValue),
    );
  };
  if (priceTypeStore.priceItems) choose();
  else await priceTypeStore.getPriceItems(choose);
}
