import { runInAction } from 'mobx';
import type { Activity } from '../../../core/Activity';
import { stores } from '../../../core/stores';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Takes a promotion off the bill or puts it on again, with the prices that follow from it. */
export async function switchPromotion(
  store: SaleEditorStore,
  act: Pick<Activity, 'id'>,
  isOn: boolean,
) {
  const id = String(act.id);
  if (isOn !== store.userDisableActs.has(id)) return;
  const styleIds = store.actionGoodsSpuIds(act.id);
  runInAction(() => {
    if (isOn) store.userDisableActs.delete(id);
    else store.userDisableActs.set(id, act);
  });
  if (stores.commonStore.enableLastPrice) {
    await store.loadDetailItemsLastPrice(styleIds).catch(() => undefined);
  }
  // Without styles every line would be priced anew.
  if (styleIds.length) store.updatePrice(styleIds);
  else store.checkActStatus();
  store.tracking.trackSaleFeatureApply('promotion', isOn ? 'enable' : 'disable');
}
