import { runInAction } from 'mobx';
import { takenBack } from '../../bill/editor/SentBill';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/i18n';
import { findAnswer } from '../../net/findAnswer';
import type { DeliveryStore } from './DeliveryStore';

/** Goes on with what was counted when the application ended, as far as it is still open. */
export async function resumeDelivery(store: DeliveryStore) {
  const { hashKey, formCacheData } = await store.loadCacheData();
  store.hashkey = hashKey || store.getHashkey();
  if (!formCacheData) return;
  const { details, draftNotes } = formCacheData;
  const answer = draftNotes?.sent && (await findAnswer(draftNotes.sent).catch(() => undefined));
  if (answer && !answer.data.isEnded) {
    await store.forceCleanCache();
    store.hashkey = store.getHashkey();
    Toast.show(`${t('billIsSaved')} ${answer.data.billNo}`);
    return;
  }
  store.sent = answer ? undefined : draftNotes?.sent;
  runInAction(() => store.delivery.counts.resume(details));
  if (!answer) {
    Toast.show(t('draftRestored'));
    return;
  }
  // What was delivered came back since: it can go out once more, as another delivery.
  store.hashkey = store.getHashkey();
  AppAlert.alert(takenBack(answer).message);
}
