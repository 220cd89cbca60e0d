import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventConst } from '../../core/events/EventConst';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { KZError } from '../../net/KZError';
import { ALREADY_SAVED, RETURN_IS_LATE } from '../saveRefusals';
import { isLateReturn } from './lateReturn';
import { OrderQRCodePayDialog } from './OrderQRCodePayDialog';
import type { SalesBillRefundInfoStore } from './SalesBillRefundInfoStore';
import { withConsent } from './withConsent';

/** The server's answer while the shop's online balance is too low for the refund. */
const TOP_UP = { code: 400, subCode: 401 };

/** Shows where to pay what the balance lacks; the server then does the refund by itself. */
function awaitTopUp(store: SalesBillRefundInfoStore, qrcodeURL: string) {
  return new Promise<boolean>((resolve) => {
    const end = (isDone: boolean) => {
      EventBus.off(EventConst.RefundRecharge, look);
      resolve(isDone);
    };
    async function look() {
      // The message may tell of another bill: what counts is whether this one is there.
      if (!(await store.saveKey.lostAnswer())) return;
      OrderQRCodePayDialog.dismiss();
      end(true);
    }
    EventBus.on(EventConst.RefundRecharge, look);
    OrderQRCodePayDialog.show({
      qrcodeURL,
      title: t('onlineBalanceTooLow'),
      subtitle: t('topUpToRefund'),
      onCancelCallback: () => end(false),
    });
  });
}

async function send(store: SalesBillRefundInfoStore, isLate = false): Promise<boolean> {
  try {
    const { code, subCode, msg, data } = await withConsent((consent) =>
      withLoading(() => store.submit(isLate, consent)),
    );
    if (code === 0) return true;
    if (code === TOP_UP.code && subCode === TOP_UP.subCode && data?.rechargeUrl) {
      return awaitTopUp(store, data.rechargeUrl);
    }
    throw new Error(msg);
  } catch (error) {
    const { errorCode, message } = error as KZError;
    if (errorCode === RETURN_IS_LATE && !isLate) {
      await userAlert({ message, confirmBtnTxt: t('continue') });
      return send(store, true);
    }
    throw error;
  }
}

/** Saves the refund; true when it is done, false when the user gave up. */
export async function submitRefund(store: SalesBillRefundInfoStore): Promise<boolean> {
  const problem = store.refusal();
  if (problem) throw new Error(problem);
  if (store.givesTooLittle) {
    const [money, due] = [store.actualRefundMoney, store.payableMoney].map(moneyText);
    await userAlert({ message: t('refundsLess', { money, due }), confirmBtnTxt: t('continue') });
  }
  // Who takes goods back so late has agreed to it when he began.
  const { waysBackTexts, moneyToSend } = store;
  try {
    const isDone = await send(store, isLateReturn(store.billItem.main));
    if (!isDone) return false;
  } catch (error) {
    const { errorCode, message } = error as KZError;
    if (errorCode !== ALREADY_SAVED) throw error;
    // The answer to an earlier one got lost: what was sent first counts, and may have gone another way.
    AppAlert.alert(message);
    return true;
  }
  const sent = moneyToSend ? [t('sendMoneyBack', { money: moneyText(moneyToSend) })] : [];
  const told = [...waysBackTexts, ...sent];
  // What goes more than one way has to be read.
  if (told.length > 1) AppAlert.alert(t('refundDone'), told.join('\n'));
  else Toast.success([t('refundDone'), ...told].join('\n'));
  return true;
}
