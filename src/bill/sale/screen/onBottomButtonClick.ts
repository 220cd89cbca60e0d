/*
 * Leads a sale from the editor's button to its payment. checkAvailableThenPay compares the
 * customer's available balance with the bill where a tenant parameter asks for it, and then hands
 * over to onBottomButtonClick, directly or from a button of its alert. That function ends open
 * entries, takes in picked goods and puts its questions one after the other. A refusal stops the
 * run before openPayment, and so does a page that has lost the focus.
 */
import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { TenantParamKeys } from '../../../core/parameters/TenantParamKeys';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { jumpToRecharge } from '../../../customer/jumpToRecharge';
import { rechargeRight } from '../../../customer/rechargeRight';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import { endEntries } from '../../editorPage/endEntries';
import { describeLine, mayReturnSoMuch, warnOfLines } from '../../editorPage/returnWarning';
import { takePickedGoods } from '../../editorPage/takePickedGoods';
import { agreesToFreeGoods } from './agreesToFreeGoods';
import { agreesToLooseReturn } from './agreesToLooseReturn';
import { hasEndedEntries } from './hasEndedEntries';
import { agreesToPromisedGoods, hasGoodsInStock } from './missingStock';
import type { SaleEditor } from './SaleEditor';
import { suspendBill } from './suspendBill';

/** Warns of goods that were sold again after they had come back. */
export function onHandleRepFlagReturnGoodCheck(lines: readonly BillDetailItem[]) {
  const texts = lines.map((line) => describeLine(line, t('replenishmentNo')));
  const canContinue = stores.commonStore.salesBackmatSecondsaleAllowinput;
  // The same setting picks the wording and tells warnOfLines whether the user may go on in spite
  // of the warning.
  const message = canContinue
    ? t('goodReplenishCannotReturnShouldContinue')
    : t('goodReplenishCannotReturn');
  return warnOfLines(message, texts, canContinue);
}

async function mayReturnSoldAgain({ store }: SaleEditor) {
  const isChecked = stores.commonStore.salesSecondsaleCheck;
  // With the check switched off, lines is false and the goods pass unasked. An empty list is
  // truthy and still reaches the warning function.
  const lines = isChecked && (await withLoading(() => store.checkRepReturnGood()));
  return !lines || onHandleRepFlagReturnGoodCheck(lines);
}

/** Checks the bill and goes on to its payment. */
export async function onBottomButtonClick(editor: SaleEditor) {
  const { store, navigation } = editor;
  await endEntries(editor);
  if (!(await hasEndedEntries(editor)) || !(await takePickedGoods(store))) return;
  // The user may have left meanwhile, or been logged out.
  if (!navigation.isFocused()) return;
  // Emptiness is judged after takePickedGoods, so that the goods it takes in count.
  if (store.isEmpty) {
    AppAlert.alert(t('goodsNotNull'));
    return;
  }
  // The refusal is both the condition and the text shown. Suspending the bill is offered in place
  // of paying.
  if (store.refundRefusal) {
    AppAlert.alert(t('hint'), store.refundRefusal, [
      { text: t('cancel'), style: 'cancel' },
      { text: t('suspendBill'), onPress: () => suspendBill(editor) },
    ]);
    return;
  }
  try {
    // A refusal of the first question spares the second, since || stops there. A failed check
    // counts as no consent: it is shown, and the payment stays closed.
    if (!(await mayReturnSoMuch(store)) || !(await mayReturnSoldAgain(editor))) return;
    if (!(await hasGoodsInStock(store))) return;
  } catch (error) {
    showError(error);
    return;
  }
  if (!(await agreesToLooseReturn(editor)) || !(await editor.hasOffers())) return;
  if (!(await agreesToFreeGoods(editor)) || !(await agreesToPromisedGoods(store))) return;
  if (!(await editor.isDateMeant())) return;
  // The questions above may have stood open for long, so the focus is tested again before another
  // page is opened.
  if (!navigation.isFocused()) return;
  store.tracking.trackSaleFeatureOpen('payment', 'button');
  editor.openPayment();
}

/** An order ties up the customer's money: where the shop wants it, the user hears when it won't do. */
export async function checkAvailableThenPay(editor: SaleEditor) {
  const { store } = editor;
  const { customer } = store;
  const { tenantParams } = stores.commonStore;
  const isChecked = tenantParams[TenantParamKeys.rofa_balance_inc_order_rest_money] === '1';
  // Who may not see balances was told what there is for the bill as it was then.
  if (isChecked && customer && !store.buyer.seesBalance) {
    await withLoading(() => store.buyer.renewBalance(customer.id));
  }
  // Read after the renewal above; figures taken earlier would miss the renewed balance.
  const { billPageTotalMoney, buyer } = store;
  const available = buyer.availableBalance;
  // A balance equal to the total suffices: 100 for a bill of 100 goes on, 99 brings the alert. An
  // unknown balance doesn't hold up the payment.
  if (!isChecked || !customer || !buyer.isMoneyKnown || available >= billPageTotalMoney) {
    onBottomButtonClick(editor);
    return;
  }
  const figures = { available: moneyText(available), total: moneyText(billPageTotalMoney) };
  const topUp = {
    text: t('recharge'),
    // Recharging reloads the buyer but doesn't resume the payment.
    onPress: () => jumpToRecharge(customer.id, () => store.buyer.load()),
  };
  AppAlert.alert(t('availableBalanceNotEnough'), t('availableBalanceNotEnoughTip', figures), [
    { text: t('cancel'), style: 'cancel' },
    ...(PermissionSvc.hasPermission(rechargeRight()) ? [topUp] : []),
    { text: t('goPaying'), onPress: () => onBottomButtonClick(editor) },
  ]);
}
