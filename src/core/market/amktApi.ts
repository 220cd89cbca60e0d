import { operation, type Rows } from '../../net/operation';
import { stores } from '../stores';

/** An application of the app market that does something with single goods. */
export interface MarketPlugin {
  id: number;
  name: string;
  /** What the market calls it. */
  appCode: string;
}

/** A method that answers for the current shop. */
function ofThisShop<Reply>(apiKey: string) {
  const ask = operation<Reply>(apiKey);
  return () => ask({ shopId: stores.commonStore.shopId });
}

/** The operations of the app market and its value-added services on the business server. */
export const amktApi = {
  findAllQuickMpAppItem: operation<Rows<MarketPlugin>>('vx-amkt-findAllQuickMpAppItem'),
  getMarketToken: operation<{ val?: string }>('vx-amkt-getToken'),
  openAmkt: operation('vx-amkt-openAmkt'),
  getActOpenFlags: ofThisShop<Record<string, unknown>>('vx-vas-act-actOpenFlag'),
  getMerchant: ofThisShop<unknown>('vx-vas-manage-getMerchant'),
  getSVIP: ofThisShop<{ available?: number }>('vx-rofa-svip-available'),
  getVipIntegralOpenFlag: ofThisShop<{ val?: number }>('vx-amkt-getVipIntegraOpenFlag'),
  loadVipCardSate: ofThisShop<{ val?: boolean }>('vx-amkt-loadVipCardSate'),
  loadVipShopUrl: ofThisShop<{ val?: string }>('vx-amkt-loadVipShopUrl'),
  ifOpenBirthMsg: ofThisShop<{ val?: boolean }>('vx-amkt-ifOpenBirthMsg'),
  getIsAloneDeploy: ofThisShop<{ val?: number }>('vx-amkt-getIsAloneDeploy'),
};
