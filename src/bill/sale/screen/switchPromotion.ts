import type { Activity } from '../../../core/Activity';
import { stores } from '../../../core/stores';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Takes a promotion off the bill or puts it on again, with the prices that follow from it. What was agreed stays. */
export async function switchPromotion(
  store: SaleEditorStore,
  act: Pick<Activity, 'id'>,
  isOn: boolean,
) {
  const { promotions, prices } = store;
  if (isOn !== promotions.isDisabled(act)) return;
  const styleIds = promotions.stylesOf(act.id);
  const agreed = prices.agreedLines();
  promotions.switch(act, isOn);
  if (stores.commonStore.enableLastPrice) {
    await prices.loadLastPrices(styleIds, agreed).catch(() => undefined);
  }
  // Without styles every line would be priced anew.
  if (styleIds.length) prices.renew(styleIds, agreed);
  else promotions.match();
  store.tracking.trackSaleFeatureApply('promotion', isOn ? 'enable' : 'disable');
}
