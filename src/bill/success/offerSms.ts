import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { t } from '../../core/texts/i18n';
import { NetClient } from '../../net/NetClient';
import { SmsGiveAwayNotifyView } from './SmsGiveAwayNotifyView';
import { SmsGiveAwayView } from './SmsGiveAwayView';
import type { SuccessPage } from './SuccessPage';

const LIMIT_MS = 3000;

/** After what customers get a message, and how many the shop has left. */
interface Reminder {
  remindFlag?: number;
  whenId?: string;
  smsBalance?: number | string;
}

async function askMarket(apiKey: string) {
  const { token, amktHost } = await AppMarketConfig.loadShopMktInfo();
  const form = { apiKey, mktToken: token, sessionId: '' };
  return (await NetClient.postFullUrl<Reminder | undefined>(`${amktHost}api.do`, form)).data;
}

async function receive() {
  try {
    await withLoading(() => askMarket('vx-amkt-acct-receiveSmsShop'));
  } catch (error) {
    showError(error);
    return;
  }
  Toast.success(t('smsReceived'));
  PopupHost.hide();
}

/**
 * Offers the shop what the app market has for its text messages to customers. Settles when the
 * offer is closed, with whether there was one: a slow or missing market has none.
 */
export async function offerSms({ navigation }: SuccessPage): Promise<boolean> {
  const limit = new Promise<undefined>((resolve) => {
    setTimeout(resolve, LIMIT_MS);
  });
  const asked = askMarket('vx-amkt-shopSms-billRemind').catch(() => undefined);
  const {
    remindFlag = 0,
    whenId = '',
    smsBalance = '',
  } = (await Promise.race([asked, limit])) ?? {};
  if (!remindFlag || !navigation.isFocused()) return false;

  await new Promise<void>((resolve) => {
    if (remindFlag === 1) SmsGiveAwayView.show({ onReceive: receive }, resolve);
    else {
      const onDone = () => PopupHost.hide();
      const onBuy = async () => {
        await PopupHost.hide();
        navigation.navigate('SmsRechargeScreen');
      };
      const props = { whenId, smsBalance: String(smsBalance), onDone, onBuy };
      SmsGiveAwayNotifyView.show(props, resolve);
    }
  });
  return true;
}
