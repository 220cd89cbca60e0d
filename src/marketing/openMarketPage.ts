import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { AppMarketConfig } from '../core/AppMarketConfig';
import { stores } from '../core/stores';
import { appVersion } from '../platform/appVersion';

interface MarketPage {
  path: string;
  /** The application of the market that the page belongs to. */
  appCode: string;
  /** The goods that it is opened for. */
  spuId?: number;
  /** The kind of text messages that it shows. */
  catId?: number;
}

/** The market lets in who brings this. It holds a token, so it belongs into no message and no log. */
async function addressOf({ path, appCode, spuId, catId }: MarketPage) {
  const { token, amktH5Url } = await AppMarketConfig.loadShopMktInfo();
  const { user } = stores.userStore;
  const query = Object.entries({
    mktToken: token,
    theme: 'ff5500',
    hideNav: 1,
    staffName: encodeURIComponent(user?.userName ?? ''),
    version: appVersion,
    appName: 'qkrv',
    skipAppCode: appCode,
    ts: Date.now(),
    shopId: stores.commonStore.shopId,
    staffId: user?.userId,
    spuId,
    catId,
  })
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([name, value]) => `${name}=${value}`)
    .join('&');
  return `${amktH5Url}${path}?${query}`;
}

/** Hands over the address of a page of the app market, once the shop may enter it. */
export async function openMarketPage(page: MarketPage, show: (url: string) => void) {
  Toast.loading();
  try {
    show(await addressOf(page));
    Toast.dismiss();
  } catch (error) {
    Toast.dismiss(() => showError(error));
  }
}
