import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { EventBus } from '../../core/events/EventBus';
import { EventConst } from '../../core/events/EventConst';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { HomeNotice } from './HomeNotice';

async function goOn() {
  const pay = await import('../../finance/onlinePay/openOnlinePay');
  await pay.openOnlinePay();
}

/** That customers can pay online from now on, or what the shop has to do for it. */
export const OnlinePayNotice = observer(function OnlinePayNotice() {
  const [isNew, setNew] = useState(false);
  const { prompt } = stores.commonStore.onlinePay;

  useEffect(() => {
    const hear = ([isOpen]: [boolean]) => {
      if (isOpen) setNew(true);
    };
    return EventBus.on(EventConst.EPaymentStatus, hear);
  }, []);

  if (isNew) {
    return (
      <HomeNotice text={t('onlinePayIsOpen')} action={t('iKnow')} onPress={() => setNew(false)} />
    );
  }
  if (!prompt || !PermissionSvc.hasPermission(Features.shop.scanPay)) return null;
  return <HomeNotice text={prompt.title} action={prompt.action} onPress={goOn} />;
});
