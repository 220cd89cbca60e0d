import { runInAction } from 'mobx';
import { BillType } from '../../bill/BillType';
import { takenBack } from '../../bill/editor/SentBill';
import { awaitedPayments } from '../../bill/paying/scanPay/awaitedPayments';
import { resumePayments } from '../../bill/paying/settle/collectPayment';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { loadInBackground } from '../../core/loading/loadAgain';
import { t } from '../../core/texts/i18n';
import { findAnswer } from '../../net/findAnswer';
import type { DeliveryStore } from './DeliveryStore';

/**
 * Tells of a delivery that reached the server though nobody heard of it, and waits for its online money.
 * Otherwise gives what was counted when the application ended, with the answer if it came back since.
 */
export async function hearOfDelivery(store: DeliveryStore) {
  const { hashKey, formCacheData } = await store.loadCacheData();
  store.hashkey = hashKey || store.getHashkey();
  if (!formCacheData) return undefined;
  const { sent } = formCacheData.draftNotes ?? {};
  // Also where a correction was still to go out: what is saved under the key stays as it is.
  const answer = await findAnswer({ hashKey: store.hashkey }).catch(() => undefined);
  store.sent = answer?.data.isEnded ? undefined : sent;
  if (!answer || answer.data.isEnded) return { details: formCacheData.details, answer };
  const onlineMoney = sent?.onlineMoney;
  if (onlineMoney) {
    const data = store.sentResult(answer);
    await awaitedPayments.add({ data, onlineMoney, billType: BillType.ORDER });
    loadInBackground(resumePayments);
  }
  await store.dropDraft();
  store.sent = undefined;
  store.hashkey = store.getHashkey();
  Toast.show(`${t('billIsSaved')} ${answer.data.billNo}`);
  return undefined;
}

/** Goes on with what was counted when the application ended, as far as it is still open. */
export async function resumeDelivery(store: DeliveryStore) {
  const counted = await hearOfDelivery(store);
  if (!counted) return;
  const { details = [], answer } = counted;
  runInAction(() => store.delivery.counts.resume(details));
  if (!answer) {
    Toast.show(t('draftRestored'));
    return;
  }
  // What was delivered came back since: it can go out once more, as another delivery.
  store.hashkey = store.getHashkey();
  AppAlert.alert(takenBack(answer).message);
}
