import { observer } from 'mobx-react-lite';
import { OpenOnlinePayNoticeView } from '../../bill/success/OpenOnlinePayNoticeView';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { openOnlinePay, openOnlinePayDesc } from './openOnlinePay';

/** Tells a shop without online payment of it, or how far its application is, where it takes money in other ways. */
export const OnlinePayInvitation = observer(function OnlinePayInvitation({
  onOpen,
}: {
  onOpen?: () => void;
}) {
  const { onlinePay, scanPayClosed } = stores.commonStore;
  if (stores.accountsStore.onlinePayAccount || scanPayClosed) return null;
  const { progress } = onlinePay;
  if (progress) {
    const { title, action } = progress;
    return <OpenOnlinePayNoticeView text={title} action={action} tapHandler={openOnlinePay} />;
  }
  function handleOpen() {
    openOnlinePayDesc();
    onOpen?.();
  }
  return (
    <OpenOnlinePayNoticeView
      text={t('openScanMoreConvenient')}
      action={t('toUnderstand')}
      tapHandler={handleOpen}
    />
  );
});
