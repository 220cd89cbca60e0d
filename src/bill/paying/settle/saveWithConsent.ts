import { runInAction } from 'mobx';
import { AppAlert } from '../../../components/popup/AppAlert';
import { withLoading } from '../../../components/popup/withLoading';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { captioned } from '../../../core/texts/punctuation';
import { isUnclear } from '../../../net/isUnclear';
import type { KZError } from '../../../net/KZError';
import type { ServerResponse } from '../../../net/NetClient';
import { NetErrorType } from '../../../net/NetErrorType';
import { netStatus } from '../../../platform/netStatus';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import { BillApiSvc, type SaveReply } from '../../editor/BillApiSvc';
import type { CoreBillEditorStore } from '../../editor/CoreBillEditorStore';
import { fateOf } from '../../editor/SentBill';
import type { StoredPayment } from '../../sale/StoredPayment';
import { ALREADY_SAVED, ASKS_MONEY_DAY, NEEDS_CONSENT, RETURN_IS_LATE } from '../../saveRefusals';
import { isSaleBill } from '../isSaleBill';
import { StoredPayCodeDialog } from '../stored/StoredPayCodeDialog';
import { askMobile } from './askMobile';
import { askMoneyDay } from './askMoneyDay';

type Answer = ServerResponse<SaveReply>;

/** The codes that went out with a save which nobody answered, by the bill's editor. */
const unanswered = new WeakMap<CoreBillEditorStore, { hashkey: string; code: string }>();

/** Gives the number that got it, since a new one may not serve yet, and where the code is if it went nowhere. */
async function sendCode(custId: number, mobile: string) {
  try {
    const { data } = await BillApiSvc.sendStoredPayCode({ custId, mobile });
    return { mobile: data?.mobile || mobile, note: data?.note };
  } catch (error) {
    // No bill was sent yet: this must not pass for a save without an answer.
    throw new Error((error as KZError).message);
  }
}

function mayGoOn(message: string, next: string) {
  return new Promise<void>((resolve, reject) => {
    // Whoever declines has read the message already.
    const decline = () => reject(new Error(''));
    AppAlert.alert(
      t('hint'),
      message,
      [
        { text: t('cancel'), onPress: decline },
        { text: next, onPress: () => resolve() },
      ],
      { onSuppressed: decline },
    );
  });
}

/** The saved bill follows this one, if that still comes to what the cashier sees. */
async function goOnWith(store: CoreBillEditorStore, saved: SaveReply) {
  const { totalMoney } = store;
  await store.continueSavedBill(saved);
  if (store.totalMoney !== totalMoney) throw new Error(t('billMoneyChanged'));
}

/**
 * The answer that got lost with the last save, if the bill is on the server and stays as it is there.
 * Asked before anything is worked out: the saved bill has used up its coupons and points.
 */
export async function lostAnswer(
  store: CoreBillEditorStore,
  isPaying: boolean,
): Promise<Answer | undefined> {
  const { sent } = store;
  const fate = sent && (await withLoading(() => fateOf(sent, store, isPaying)));
  if (!fate?.isToUpdate) return fate?.answer;
  await withLoading(() => goOnWith(store, fate.answer.data));
}

/** Saves, and asks the cashier whatever the server wants to know before it does. */
async function saveAnswering(store: CoreBillEditorStore, verifyCode?: string): Promise<Answer> {
  // Who can't ask doesn't say so: then the money stays with the bill's own day.
  if (store.type === 'edit') store.moneyDay ??= 'ask';
  const { sent } = store;
  const wasConnected = await netStatus.isConnected().catch(() => undefined);
  try {
    return await withLoading(() => store.save(verifyCode));
  } catch (error) {
    const { type, errorCode, message, extErrorInfo } = error as KZError;
    // Nothing left a device that was offline before already. An earlier attempt may still be without an answer.
    if (wasConnected === false && type === NetErrorType.NotInternet) {
      store.sent = sent ?? store.heldAsSaved;
      throw new Error(message);
    }
    if (errorCode === ALREADY_SAVED && extErrorInfo?.data?.billNo) {
      const saved = extErrorInfo.data as SaveReply;
      const { billNo } = saved;
      await mayGoOn(t('savedOtherwise', { billNo }), t('updateSavedBill'));
      await withLoading(() => goOnWith(store, saved));
      return saveAnswering(store, verifyCode);
    }
    if (errorCode === ASKS_MONEY_DAY) {
      store.moneyDay = await askMoneyDay(error as KZError);
      return saveAnswering(store, verifyCode);
    }
    if (errorCode === NEEDS_CONSENT) {
      await mayGoOn(message, t('continue'));
      store.consent = message;
      return saveAnswering(store, verifyCode);
    }
    if (errorCode !== RETURN_IS_LATE || !isSaleBill(store)) throw error;
    await mayGoOn(message, t('continue'));
    runInAction(() => {
      store.backExpireDaysAffirm = true;
    });
    return saveAnswering(store, verifyCode);
  }
}

/** What the customer agrees to with his code. */
function consentText(payment: StoredPayment) {
  const gift = payment.moneyOf(BillCustomPayModelType.storedGiftPay);
  const own = moneyText(payment.moneyOf(BillCustomPayModelType.balancePay));
  const principal = captioned(t('payBalance'), own, ':');
  return gift ? `${principal}/${captioned(t('giftDeduction'), moneyText(gift), ':')}` : principal;
}

async function saveWithCode(store: CoreBillEditorStore, code: string) {
  const { hashkey } = store;
  try {
    return await saveAnswering(store, code);
  } catch (error) {
    if (isUnclear(error as KZError)) unanswered.set(store, { hashkey, code });
    else unanswered.delete(store);
    throw error;
  }
}

/**
 * Saves the bill, with a code from the customer's phone where his money needs it. Gives nothing when
 * the user leaves the code out.
 */
export async function saveWithConsent(store: CoreBillEditorStore): Promise<Answer | undefined> {
  if (isSaleBill(store)) store.storedPayment.payOpenRest();
  const isAsked = isSaleBill(store) && store.storedPayment.balancePayShouldCheck;
  const { customer } = store;
  if (!isAsked || !customer) return saveAnswering(store);
  const last = unanswered.get(store);
  if (last?.hashkey === store.hashkey) return saveWithCode(store, last.code);
  const mobile = customer.mobile || (await askMobile(customer));
  if (!mobile) return undefined;
  const send = () => sendCode(customer.id, mobile);
  const sent = await withLoading(send);

  let response: Answer | undefined;
  let failure: unknown;
  await StoredPayCodeDialog.show({
    ...sent,
    subTitle: consentText(store.storedPayment),
    onSendVerifyCode: send,
    async onConfirm(code) {
      try {
        response = await saveWithCode(store, code);
      } catch (error) {
        // Another code won't help when nobody knows what became of this one.
        if (!isUnclear(error as KZError)) throw error;
        failure = error;
      }
    },
  });
  if (failure) throw failure;
  return response;
}
