import { runInAction } from 'mobx';
import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { DateUtl } from '../../../core/DateUtl';
import { t } from '../../../core/i18n';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Promotions hold for today only. */
async function followDate(store: SaleEditorStore) {
  if (store.date === DateUtl.dateStr()) {
    await store.loadEnableActs();
    await store.loadCountLimitActs();
    await store.loadBuyXFreeYActs();
    await store.loadCommonActs();
    await store.loadTimeLimitDiscountActs();
    store.updatePriceByTLDAct();
    store.updatePrice();
  } else {
    if (store.tldDetails.size) {
      store.restorePriceByTLDAct();
      AppAlert.alert(t('dateChangeAndCheckPrice'));
    }
    runInAction(() => {
      store.enableActs = [];
      store.enableTLDActs = [];
      store.enableCountLimitActs = [];
      store.enableBuyXFreeYActs = [];
      store.enableCommonActs = [];
    });
  }
  store.checkActStatus();
}

/** Dates the sale, with the promotions that hold on that day. */
export async function setDate(store: SaleEditorStore, date: string) {
  runInAction(() => {
    store.date = date;
  });
  if (store.isOrder) return;
  try {
    await withLoading(() => followDate(store));
  } catch (error) {
    showError(error);
  }
}

export async function changeBusinessDate(store: SaleEditorStore, picked: Date) {
  const date = DateUtl.dateStr(picked);
  if (date === store.date) return;
  store.tracking.trackSaleFeatureApply('business_date', 'manual');
  await setDate(store, date);
}
