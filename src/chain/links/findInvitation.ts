import { stores } from '../../core/stores';
import { InviteConnectModal } from './InviteConnectModal';
import { InviteConnectStore } from './InviteConnectStore';

/** The invitation that waits for the owner, as something to show; nothing where none does. */
export async function findInvitation() {
  const { userStore, wrCommonStore } = stores;
  if (!wrCommonStore || !userStore.isBoss() || !(await wrCommonStore.fetchInvitation())) return;
  const { wrName: name, wrUniCode: code, wrTodoId: id, wrType: type } = wrCommonStore;
  return () => {
    InviteConnectModal.show({ store: new InviteConnectStore({ name, code, id, type }) });
  };
}
