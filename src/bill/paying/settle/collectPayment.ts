import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { plus } from '../../../core/numbers/DecimalMath';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { AppLogger } from '../../../core/usage/AppLogger';
import { CustomerApiSvc } from '../../../customer/CustomerApiSvc';
import { paidRankApi } from '../../../customer/paidRanks/paidRankApi';
import { type MoneyKind, tellMoneyChanged } from '../../../customer/pay/tellMoneyChanged';
import { timesCardApi } from '../../../customer/timesCards/timesCardApi';
import { frontNavigation } from '../../../navigation/frontNavigation';
import { isChangedMeanwhile } from '../../../net/changedMeanwhile';
import { isUnclear } from '../../../net/isUnclear';
import type { KZError } from '../../../net/KZError';
import { BillSubType } from '../../BillSubType';
import { BillType } from '../../BillType';
import { billKind } from '../../billKinds';
import { BillApiSvc } from '../../editor/BillApiSvc';
import type { OnlinePayModel } from '../../payment/OnlinePayModel';
import { OnlinePaySvc, type PaymentState } from '../../payment/OnlinePaySvc';
import { isToBePaid } from '../../refund/mayCancelBill';
import { withConsent } from '../../refund/withConsent';
import { type AwaitedPayment, awaitedPayments, payModelOf } from '../scanPay/awaitedPayments';
import { ScanPayWaitDialog } from '../scanPay/ScanPayWaitDialog';

/** Waits for the online money of a saved bill; false when the cashier gives up. */
export async function collectPayment(awaited: AwaitedPayment): Promise<boolean> {
  const isPaid = await new Promise<boolean>((resolve) => {
    ScanPayWaitDialog.show({
      statusCheckedBeforeSave: true,
      model: payModelOf(awaited),
      onSuccess: () => resolve(true),
      onFail: () => resolve(false),
    });
  });
  if (isPaid) await paymentCame(awaited);
  return isPaid;
}

/** Looks once whether the money has come: customers pay in the very moment in which one gives up. */
export async function lookForPayment(
  awaited: AwaitedPayment,
  look: (model: OnlinePayModel) => Promise<PaymentState> = OnlinePaySvc.paymentState,
) {
  const state = await withLoading(() => look(payModelOf(awaited)));
  if (state === 'paid') await paymentCame(awaited);
  return state;
}

/** Waits for the money; who gives up may have been a moment too early. */
export const awaitPayment = async (awaited: AwaitedPayment): Promise<PaymentState> =>
  (await collectPayment(awaited)) ? 'paid' : lookForPayment(awaited);

/** What customers pay beside the trade. */
const OWN_MONEY = { recharge: 1, receipt: 1, time_card: 1, OPEN_SVIP: 1 };

/** The customer's balance is told as it was when the sale was still unpaid. */
async function paymentCame(awaited: AwaitedPayment) {
  const { data, billType, onlineMoney } = awaited;
  const isTrade = !(billType in OWN_MONEY);
  if (data.balance && isTrade) data.balance = String(plus(data.balance, onlineMoney));
  await renewLists(awaited);
}

/** They took the sale in when its money was still awaited. */
async function renewLists(awaited: AwaitedPayment) {
  const { billType, data } = awaited;
  const { val, customerID } = data;
  try {
    await awaitedPayments.remove(awaited);
    if (billType in OWN_MONEY) {
      tellMoneyChanged(billType as MoneyKind, customerID);
      return;
    }
    if (val) stores.saleBillHistoryStore?.updateBill(val, BillSubType.SALE);
    EventBus.emit(EventTypes.SYNC_SALE);
    if (customerID) await stores.partyLists?.renewParty(customerID, 'customer');
  } catch (error) {
    AppLogger.logDefault(`收款后刷新失败：${(error as Error).message}`);
  }
}

const wordsOf = ({ data: { billNo }, onlineMoney }: AwaitedPayment) => ({
  billNo,
  money: moneyText(onlineMoney),
});

/** Whoever has made a sale may take it back as long as nothing was paid. */
const mayTakeBack = ({ bill, madeBy }: AwaitedPayment) =>
  isToBePaid(bill?.payways) && madeBy === stores.commonStore.userId;

/**
 * Says that a saved bill has no money yet, or that nobody can tell. Somebody has the goods in his hands, so the
 * payment goes on, or the bill is taken out of force: a new sale stands at the till again then. Until
 * somebody decides, each start of the application asks again.
 */
export async function tellUnpaid(
  awaited: AwaitedPayment,
  state: PaymentState,
  isRefused = false,
): Promise<void> {
  if (state === 'void') return tellVoid(awaited, awaited.isTakenBack);
  const words = wordsOf(awaited);
  if (state === 'unclear') {
    AppAlert.alert(t('savedButNotPaidTitle'), t('savedButPaymentUnknown', words), [
      { text: t('checkAgain'), onPress: () => resumePayment(awaited) },
      { text: t('understood') },
    ]);
    return;
  }
  const mayCancel =
    PermissionSvc.hasPermission(cancellingOf(awaited).right) || mayTakeBack(awaited);
  const isCard = awaited.billType === BillType.TIMES_CARD;
  const way = awaited.bill ? 'unpaidBackToTill' : 'cancelToPayOtherwise';
  const message = isCard
    ? t('cardNotPaid', words)
    : t('savedButNotPaid', words) + t(mayCancel ? way : 'unpaidNeedsRight');
  const cancel = {
    text: t(awaited.bill ? 'backToTill' : 'voidBill'),
    onPress: () => voidUnpaid(awaited),
  };
  // Who can't owe anything either has bought the goods, or he hasn't. Where the server doesn't take the sale
  // back, the till goes on without.
  const mustDecide = mayCancel && !isRefused && awaited.bill && !mayOwe(awaited);
  const leave = { text: t('leaveUnpaidBill'), onPress: () => leaveUnpaid(awaited) };
  AppAlert.alert(t('savedButNotPaidTitle'), message, [
    ...(mayCancel ? [cancel] : []),
    { text: t('collectOnlineAgain'), onPress: () => resumePayment(awaited) },
    ...(mustDecide ? [] : [leave]),
  ]);
}

/** Somebody known, in a shop that keeps balances. */
const mayOwe = ({ data, billType }: AwaitedPayment) =>
  Boolean(data.customerID) && !(billType in OWN_MONEY) && stores.commonStore.keepsBalances;

/** The customer has left with the goods: he owes them, where he can. */
async function leaveUnpaid(awaited: AwaitedPayment) {
  // Whoever has taken it back finds its goods again, once somebody says what became of that.
  if (awaited.isTakenBack) return;
  if (!mayOwe(awaited)) return forget(awaited);
  const state = await lookForPayment(awaited, OnlinePaySvc.lastPaymentState);
  if (state !== 'unpaid') return tellPayment(awaited, state);
  Toast.show(t('leftAsDebt', wordsOf(awaited)));
  await renewLists(awaited);
}

const forget = (awaited: AwaitedPayment) => awaitedPayments.remove(awaited).catch(() => undefined);

const { sale, customer } = Features;

const cancelSale = { right: sale.invalidate, send: BillApiSvc.cancelSale };
const cancelling: Partial<Record<BillType, { right: string; send: typeof BillApiSvc.cancelSale }>> =
  {
    [BillType.RECHARGE]: {
      right: customer.chargeCancel,
      send: CustomerApiSvc.cancelPayForRechargeMoney,
    },
    [BillType.RECEIPT]: {
      right: customer.receiveMoney,
      send: CustomerApiSvc.cancelPayForCollectMoney,
    },
    [BillType.TIMES_CARD]: { right: customer.chargeCancel, send: timesCardApi.cancel },
    [BillType.OPEN_SVIP]: { right: Features.vip.svip_record_disable, send: paidRankApi.cancel },
  };

const cancellingOf = ({ billType }: AwaitedPayment) => cancelling[billType] ?? cancelSale;

async function voidUnpaid(awaited: AwaitedPayment) {
  const state = await lookForPayment(awaited);
  if (state === 'void') return tellVoid(awaited, true);
  if (state !== 'unpaid') return tellPayment(awaited, state);
  try {
    const { val: id, ver } = awaited.data;
    const hashKey = `void ${id}`;
    const { send } = cancellingOf(awaited);
    await withConsent((consent, moneyDay) =>
      withLoading(() => send({ jsonParam: { id, ver, consent, moneyDay }, hashKey })),
    );
    await endAwaiting(awaited);
  } catch (error) {
    const { message } = error as Error;
    // Whoever wouldn't answer what the server asked has to decide all the same.
    if (!message) return tellUnpaid(awaited, 'unpaid');
    if (isChangedMeanwhile(error)) return tellChanged(awaited);
    if (isUnclear(error as KZError)) {
      awaited.isTakenBack = true;
      await awaitedPayments.add(awaited).catch(() => undefined);
    } else if ((await lookForPayment(awaited)) === 'void') {
      // Refused, since it is out of force already.
      return tellVoid(awaited, true);
    }
    Toast.show(message);
    tellUnpaid(awaited, 'unpaid', true);
  }
}

/** Nothing is to come any more: the bill is out of force, or somebody has taken its money otherwise. */
async function tellVoid(awaited: AwaitedPayment, isTakenBack?: boolean): Promise<void> {
  try {
    const isSold = awaited.bill && !(await OnlinePaySvc.isCancelled(payModelOf(awaited)));
    if (isSold) return tellChanged(awaited);
  } catch {
    return tellUnpaid(awaited, 'unclear');
  }
  if (isTakenBack) return endAwaiting(awaited);
  await forget(awaited);
  AppAlert.alert(t('hint'), t('paidBillIsVoid'), [{ text: t('understood') }]);
}

/** Its page offers all that can be done with it by now. */
async function tellChanged(awaited: AwaitedPayment) {
  await renewLists(awaited);
  const { billNo } = awaited.data;
  AppAlert.alert(t('hint'), t('unpaidBillChanged', { billNo }), [{ text: t('understood') }]);
}

async function endAwaiting(awaited: AwaitedPayment) {
  await forget(awaited);
  beginAgain(awaited);
}

/** The bill is out of force: its goods and customer are at the till again. */
function beginAgain({ bill, billType }: AwaitedPayment) {
  EventBus.emit(EventTypes.SYNC_SALE);
  EventBus.emit(EventTypes.SYNC_RCBILL);
  EventBus.emit(EventTypes.REFRESH_GOODS_INV);
  const { editorRoute } = billKind(billType);
  if (bill && editorRoute) frontNavigation.navigate(editorRoute, { takenBack: bill });
  else Toast.success(t('billVoided'));
}

async function tellPayment(awaited: AwaitedPayment, state: PaymentState) {
  if (state !== 'paid') return tellUnpaid(awaited, state);
  AppAlert.alert(t('hint'), t('onlineMoneyCame', wordsOf(awaited)), [{ text: t('understood') }]);
}

async function resumePayment(awaited: AwaitedPayment) {
  const state = await lookForPayment(awaited);
  await tellPayment(awaited, state === 'unpaid' ? await awaitPayment(awaited) : state);
}

/** Goes on with the payments that were awaited when the application ended. */
export async function resumePayments() {
  for (const awaited of await awaitedPayments.list()) await resumePayment(awaited);
}
