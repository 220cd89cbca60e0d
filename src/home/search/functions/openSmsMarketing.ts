import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import { AppMarketConfig } from '../../../core/AppMarketConfig';
import { stores } from '../../../core/stores';
import type { KZError } from '../../../net/KZError';
import { appVersion } from '../../../platform/appVersion';
import type { Navigation } from './FunctionItem';

/** The page on which the shop sends text messages to its customers. */
export async function openSmsMarketing(navigation: Navigation) {
  Toast.loading();
  try {
    const { token, amktH5Url } = await AppMarketConfig.loadShopMktInfo();
    const query = Object.entries({
      mktToken: token,
      theme: 'ff5500',
      hideNav: 1,
      staffName: encodeURIComponent(stores.userStore.user?.userName ?? ''),
      version: appVersion,
      appName: 'qkrv',
      skipAppCode: 'textSms',
      ts: Date.now(),
      shopId: stores.commonStore.shopId,
    })
      .filter(([, value]) => value !== '')
      .map(([name, value]) => `${name}=${value}`)
      .join('&');
    navigation.navigate('WebScreen', { url: `${amktH5Url}/sms/#/send/sendSMS?${query}` });
    Toast.dismiss();
  } catch (error) {
    Toast.dismiss(() => AppAlert.alert((error as KZError).message));
  }
}
