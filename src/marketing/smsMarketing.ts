import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { AppMarketConfig } from '../core/AppMarketConfig';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { appVersion } from '../platform/appVersion';

/** Both pages let in who brings this. It holds a token, so it belongs into no message and no log. */
async function entry() {
  const { token, amktH5Url } = await AppMarketConfig.loadShopMktInfo();
  const { user } = stores.userStore;
  const query = Object.entries({
    mktToken: token,
    theme: 'ff5500',
    hideNav: 1,
    staffName: encodeURIComponent(user?.userName ?? ''),
    version: appVersion,
    appName: 'qkrv',
    skipAppCode: 'textSms',
    ts: Date.now(),
    shopId: stores.commonStore.shopId,
    staffId: user?.userId,
  })
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([name, value]) => `${name}=${value}`)
    .join('&');
  return { amktH5Url, query };
}

async function open(page: string, show: (url: string) => void) {
  Toast.loading();
  try {
    const { amktH5Url, query } = await entry();
    show(`${amktH5Url}${page}?${query}`);
    Toast.dismiss();
  } catch (error) {
    Toast.dismiss(() => showError(error));
  }
}

/** The page on which the shop writes text messages to its customers. */
export const openSmsMarketing = (navigation: Pick<typeof navigationRef, 'navigate'>) =>
  open('/sms/#/send/sendSMS', (url) => navigation.navigate('WebScreen', { url }));

/** The same application from its first page, in place of another web page that is in front. */
export const openSmsMarketingPortal = () =>
  open('/portal/#/jump', (url) => {
    if (navigationRef.getCurrentRouteName() === 'WebScreen') navigationRef.pop();
    navigationRef.push('WebScreen', { url });
  });
