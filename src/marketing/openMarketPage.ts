import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { AppConfig } from '../core/AppConfig';
import { AppMarketConfig } from '../core/market/AppMarketConfig';
import { tellUnreached } from '../core/market/tellUnreached';
import { stores } from '../core/stores';
import { appVersion } from '../platform/appVersion';
import { type AddressFields, addToAddress } from './addToAddress';

/** The application of the market that writes to customers. */
export const TEXT_MESSAGES = 'textSms';

interface MarketPage {
  path: string;
  /** The application of the market that the page belongs to. */
  appCode: string;
  /** The goods that it is opened for. */
  spuId?: number;
  /** The kind of text messages that it shows. */
  catId?: number;
}

/** What pages of the market want to know of whoever opens them, a token among it: no log may show it. */
export async function withMarketFields(address: string, more: AddressFields = {}) {
  const { token } = await AppMarketConfig.loadShopMktInfo();
  return addToAddress(address, {
    mktToken: token,
    theme: 'ff5500',
    hideNav: 1,
    staffName: stores.userStore.user?.userName,
    version: appVersion,
    appName: 'qkrv',
    ts: Date.now(),
    ...more,
  });
}

/** Hands over the address of a page of the app market, once the shop may enter it. */
export async function openMarketPage(page: MarketPage, show: (url: string) => void) {
  if (page.appCode === TEXT_MESSAGES && tellUnreached('sms')) return;
  Toast.loading();
  try {
    const { path, appCode, ...goods } = page;
    const address = await withMarketFields(`${AppConfig.amktweb}${path}`, {
      skipAppCode: appCode,
      shopId: stores.commonStore.shopId,
      staffId: stores.userStore.user?.userId,
      ...goods,
    });
    show(address);
    Toast.dismiss();
  } catch (error) {
    Toast.dismiss(() => showError(error));
  }
}
