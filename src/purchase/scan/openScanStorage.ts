import { AppAlert } from '../../components/popup/AppAlert';
import { withLoading } from '../../components/popup/withLoading';
import { loadSpecialGoods } from '../../core/loadSpecialGoods';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import { runScanStorageEntryDecisionFlow } from './runScanStorageEntryDecisionFlow';
import { preparedPreview } from './ScanPreview';
import type { ScanDraft } from './ScanStash';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import { takeOverPreview } from './takeOverPreview';

/** What the supplier hasn't sent yet. */
const ORDERED = '2';

/** Lets the user choose one of several ways; closed by something else, the last one counts. */
const choose = <Choice>(title: string, message: string, ways: [text: string, choice: Choice][]) =>
  new Promise<Choice>((resolve) => {
    const buttons = ways.map(([text, choice]) => ({ text, onPress: () => resolve(choice) }));
    const onSuppressed = () => resolve((ways.at(-1) as [string, Choice])[1]);
    AppAlert.alert(title, message, buttons, { onSuppressed });
  });

/** Whether the bill becomes a purchase or an order. Only who may do both is asked. */
async function selectScanStorageBillType(store: ScanStorageStoreV2) {
  const mayOrder = PermissionSvc.hasPermission(Features.purchaseOrder.add);
  const isOrdered = store.scanPrewData?.type === ORDERED;
  if (!mayOrder) {
    if (isOrdered) throw new Error(t('scanOnlyOrder'));
    return;
  }
  // Nobody orders what he sends back.
  const brings = store.styles.some(({ num }) => num > 0);
  const isOrder =
    isOrdered ||
    (brings &&
      (await choose(t('hint'), t('scanChooseKind'), [
        [t('scanAsOrder'), true],
        [t('scanAsPurchase'), false],
      ])));
  store.setConvertToOrder(isOrder);
}

/** Goes on with a draft: supplier and shop may have changed their goods since. */
async function goOn(store: ScanStorageStoreV2, draft: ScanDraft) {
  const { scanPrewData: now, storageType } = store;
  store.stash.restore(draft);
  // Read a second time, the same ticket may say something else.
  const isSameTicket =
    storageType === StorageType.AI && now?.billVer === store.scanPrewData?.billVer;
  if (!now || isSameTicket) return;
  if (await takeOverPreview(store, preparedPreview(now, store.convertToOrder))) {
    AppAlert.alert(t('hint'), t('scanBillChanged'));
  }
}

/** Which of the drafts the user wants back; the others go. A ticket's is simply there again. */
async function takeBackScanStash(store: ScanStorageStoreV2, drafts: ScanDraft[]) {
  if (!drafts.length) return false;
  if (store.storageType === StorageType.AI) {
    await goOn(store, drafts[0]);
    return true;
  }
  store.stash.isWaiting = true;
  try {
    const ways: [string, ScanDraft | undefined][] =
      drafts.length > 1
        ? drafts.map((draft) => [
            t(draft.convertToOrder ? 'exportAsPurchaseOrderBill' : 'exportAsPurchaseOrder'),
            draft,
          ])
        : [[t('takeBack'), drafts[0]]];
    const chosen = await choose(t('reminder'), t('takeBackUnfinishedDelivery'), [
      [t('dontTakeBack'), undefined],
      ...ways,
    ]);
    if (chosen) await goOn(store, chosen);
    else await Promise.all(drafts.map((one) => store.stash.clearScanStash(one.convertToOrder)));
    return Boolean(chosen);
  } finally {
    store.stash.isWaiting = false;
  }
}

/** Fills the list: from a bill that was sent before, from a draft, or anew. */
export async function openScanStorage(store: ScanStorageStoreV2, isActive: () => boolean) {
  const [drafts] = await Promise.all([
    store.stash.loadScanStashDataList(),
    // Without them what is taken off the bill would lower its sum.
    stores.commonStore.specialGoods.length || loadSpecialGoods(),
  ]);
  await runScanStorageEntryDecisionFlow({
    isActive,
    async restorePendingSubmission() {
      const draft = drafts.find(({ data }) => data.submissionAttempt);
      if (draft) store.stash.restore(draft);
      return Boolean(draft);
    },
    loadScanData: () => withLoading(() => store.loadData()),
    takeBackScanStashIfNeeded: () => takeBackScanStash(store, drafts),
    selectScanStorageBillType: () => selectScanStorageBillType(store),
    isConvertToOrder: () => store.convertToOrder,
    getProviderId: () => store.provider?.id,
    // What it finds is marked in the list; it is asked again before the bill is stored.
    handleStorageConflictPreCheck: () =>
      withLoading(() => store.conflicts.precheck()).catch(() => undefined),
  });
  if (!isActive()) return;
  store.stash.start();
  if (!store.submission.hasPendingSubmission) await store.loadSpuGroups();
}
