import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { InviteConnectModal } from './InviteConnectModal';
import { type ConnectIds, InviteConnectStore } from './InviteConnectStore';

const REFUSAL_SECONDS = 3;

/**
 * Asks the owner whether he wants to be supplied by the upstream of a scanned code or a link. Tells
 * whether there was anything to ask.
 */
export async function connectUpstream(ids: ConnectIds) {
  if (!stores.userStore.isBoss()) {
    const message =
      'Only the boss of the Quillo can log in to scan the code for batch zero connection';
    Toast.show(t(message), REFUSAL_SECONDS);
    return false;
  }
  const store = new InviteConnectStore();
  const mayConnect = await withLoading(() => store.connectRequest({ ...ids, preCheck: 1 }));
  if (mayConnect) InviteConnectModal.show({ store, isShopConnect: true, shopConnectParam: ids });
  return mayConnect;
}
