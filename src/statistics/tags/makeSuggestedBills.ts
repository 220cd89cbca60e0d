/*
 * Turns the ticked suggestions of a SuggestedPurchase into bills. It ends any typing, lets the
 * user choose a kind of bill, checks the right for it and saves; then it reports success and opens
 * the list of bills. Goods without a cost take another path: they are opened in an editor instead
 * of being saved. The promise is fulfilled once the choice is shown, so callers learn the outcome
 * through the callbacks.
 */
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { copyBillAs } from '../../bill/copyAs/copyBillAs';
import { endEditing } from '../../components/form/endEditing';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { track } from '../../core/usage/track';
import { frontNavigation } from '../../navigation/frontNavigation';
import { ALREADY_SAVED } from '../../net/alreadySaved';
import { isRefusal } from '../../net/isRefusal';
import type { KZError } from '../../net/KZError';
import type { SuggestedBill, SuggestedPurchase } from './SuggestedPurchase';

interface Choice {
  title: TextKey;
  right: string;
  step: string;
  /** The list in which the new bills stand. */
  tabKey: BillSubType;
}

const { purchase, purchaseOrder } = Features;

const READING_SECONDS = 4;

/**
 * Returns share the right and the list of purchases, as both are sent as purchase bills.
 */
const CHOICES: Record<SuggestedBill, Choice> = {
  purchase: {
    title: 'generatePurchaseBill',
    right: purchase.add,
    step: '成功生成进货单',
    tabKey: BillSubType.PURCHASE,
  },
  purchaseOrder: {
    title: 'generatePurchaseOrder',
    right: purchaseOrder.add,
    step: '成功生成进货订单',
    tabKey: BillSubType.PURCHASE_ORDER,
  },
  return: {
    title: 'generateReturnBill',
    right: purchase.add,
    step: '成功生成退货单',
    tabKey: BillSubType.PURCHASE,
  },
};

/**
 * Asks which bills the ticked rows should become, makes them, one for each supplier, and shows them
 * among the others.
 */
export async function makeSuggestedBills(
  store: SuggestedPurchase,
  onSaved: () => void,
  /** The suggestions may have changed. */
  onRefused?: () => void,
) {
  async function make(bill: SuggestedBill) {
    const { right, step, tabKey } = CHOICES[bill];
    if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
    try {
      // Returns aren't asked for costs. For the others takeUncosted has already unticked the rows
      // it gives back, so the remaining suppliers' rows stay ticked for another press.
      const uncosted = bill !== 'return' && store.takeUncosted();
      if (uncosted) {
        Toast.show(t('sayCostsFirst'), READING_SECONDS);
        await copyBillAs(bill, uncosted, frontNavigation, { keepsParty: true });
        return;
      }
      // When this throws, the steps below are skipped: no usage, no success message, no onSaved.
      await withLoading(() => store.save(bill));
      track('UA_DIARY_GOODS_SMART_TAG', { step });
      Toast.success(spaced(t(store.titleOf(bill)), t('productSuccess')));
      onSaved();
      frontNavigation.navigate('BillHistoryScreen', { billType: BillType.PURCHASE, tabKey });
    } catch (error) {
      // Failures other than the two below call neither callback.
      showError(error);
      // What he has just heard of isn't to be ordered once more.
      if ((error as KZError).errorCode === ALREADY_SAVED) onSaved();
      else if (isRefusal(error)) onRefused?.();
    }
  }

  // Comes before the ticks are counted, because a number that is typed can tick or untick its row.
  await endEditing();
  if (!store.selectedDataSource.length) return Toast.show(t('goodsNotNull'));
  const options = store.bills.map((bill) => t(CHOICES[bill].title));
  // The options stand in the order of store.bills, so the index chosen finds its bill. A negative
  // index makes nothing.
  ActionSheet.showActionSheetWithOptions({ options }, (index) => {
    if (index >= 0) make(store.bills[index]);
  });
}
