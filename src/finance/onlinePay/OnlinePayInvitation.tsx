import { observer } from 'mobx-react-lite';
import { OpenOnlinePayNoticeView } from '../../bill/success/OpenOnlinePayNoticeView';
import { stores } from '../../core/stores';
import { openOnlinePayDesc } from './openOnlinePay';

/** Tells a shop without online payment of it, where it has just taken money in another way. */
export const OnlinePayInvitation = observer(function OnlinePayInvitation({
  onOpen,
}: {
  onOpen?: () => void;
}) {
  if (stores.accountsStore.onlinePayAccount || stores.commonStore.scanPayClosed) return null;
  function handleOpen() {
    openOnlinePayDesc();
    onOpen?.();
  }
  return <OpenOnlinePayNoticeView tapHandler={handleOpen} />;
});
