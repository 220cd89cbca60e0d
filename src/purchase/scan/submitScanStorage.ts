import type { BillResult } from '../../bill/editor/BillResult';
import { withConsent } from '../../bill/refund/withConsent';
import { AppAlert } from '../../components/popup/AppAlert';
import { isDateMeant } from '../../components/popup/isDateMeant';
import { withLoading } from '../../components/popup/withLoading';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { ShopsWithoutGoodsDialog } from '../../goods/editor/ShopsWithoutGoodsDialog';
import { confirmUnpriced, STORING } from '../../goods/prices/confirmUnpriced';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';

/** Whether the user agrees to give the goods to the shops that lack them. */
async function mayShare({ isPublic, bill }: ScanStorageStoreV2) {
  const { settings } = LocalRequireSettingSvc.shared();
  if (!isPublic || settings.get(SettingKeys.PUBLIC_SHOP_CONFIRM)) return true;
  const shopList = await withLoading(() => bill.queryPublicSyncShops());
  if (!shopList.length) return true;
  return new Promise<boolean>((resolve) => {
    ShopsWithoutGoodsDialog.show(
      { shopList },
      () => resolve(false),
      () => resolve(true),
    );
  });
}

/** Whether nothing speaks against storing the bill any more. The user was told what does. */
async function mayStore(store: ScanStorageStoreV2) {
  store.bill.check();
  const renewDate = () => store.updateProDate(DateUtl.dateStr());
  if (!(await isDateMeant(store, store.proDate, renewDate))) return false;
  if (!(await mayShare(store)) || !(await store.submission.confirmZeroMergedQuantity())) {
    return false;
  }
  const unpriced = store.prices.unpricedStyles.map(({ code }) => code);
  if (!(await confirmUnpriced(unpriced, { ...STORING, goOn: store.goOnText }))) return false;
  if (await store.conflicts.handleStorageInvalidAndBarcodeConflictPreCheck()) return true;
  const num = store.conflicts.preConflictSPUs.length;
  if (!num) return false;
  store.updateFilterConflictSPUMode(true);
  AppAlert.alert(t('num_conflicting_goods_unprocessed', { num }));
  return false;
}

/** Stores the bill, or settles what was sent before. Gives nothing where something has to be done first. */
export const submitScanStorage = (
  store: ScanStorageStoreV2,
  isPaid = false,
): Promise<BillResult | undefined> =>
  store.submission.runSubmission(async () => {
    if (store.submission.hasPendingSubmission) return store.submission.recoverSubmission();
    if (!(await mayStore(store))) return undefined;
    return withConsent((consent) => withLoading(() => store.submission.commit(isPaid, consent)));
  });
