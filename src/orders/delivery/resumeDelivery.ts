import { runInAction } from 'mobx';
import type { CoreBillEditorStore } from '../../bill/editor/CoreBillEditorStore';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/i18n';
import { findAnswer } from '../../net/findAnswer';
import type { DeliveryCounts } from './DeliveryCounts';

/** Goes on with what was counted when the application ended, as far as it is still open. */
export async function resumeDelivery(store: CoreBillEditorStore & { counts: DeliveryCounts }) {
  const { hashKey, formCacheData } = await store.loadCacheData();
  store.hashkey = hashKey || store.getHashkey();
  if (!formCacheData) return;
  const { details, draftNotes } = formCacheData;
  const answer = draftNotes?.sent && (await findAnswer(draftNotes.sent).catch(() => undefined));
  if (answer) {
    await store.forceCleanCache();
    store.hashkey = store.getHashkey();
    Toast.show(`${t('billIsSaved')} ${answer.data.billNo}`);
    return;
  }
  store.sent = draftNotes?.sent;
  runInAction(() => store.counts.resume(details));
  Toast.show(t('draftRestored'));
}
