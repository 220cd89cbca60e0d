import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { tellUnreached } from '../../core/market/tellUnreached';
import { InviteConnectModal } from './InviteConnectModal';
import { type ConnectIds, InviteConnectStore } from './InviteConnectStore';
import { whyNotConnect } from './whyNotConnect';

const REFUSAL_SECONDS = 3;

/**
 * Asks the owner whether he wants to be supplied by the upstream of a scanned code or a link. Tells
 * whether there was anything to ask.
 */
export async function connectUpstream(ids: ConnectIds) {
  const refusal = whyNotConnect();
  if (refusal) {
    Toast.show(refusal, REFUSAL_SECONDS);
    return false;
  }
  if (tellUnreached('partners')) return false;
  const store = new InviteConnectStore();
  const mayConnect = await withLoading(() => store.connectRequest({ ...ids, preCheck: 1 }));
  if (mayConnect) InviteConnectModal.show({ store, isShopConnect: true, shopConnectParam: ids });
  return mayConnect;
}
