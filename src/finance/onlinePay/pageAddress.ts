import { AppConfig } from '../../core/AppConfig';
import { walletRights } from '../../core/rights/walletRights';
import { stores } from '../../core/stores';
import type { PageParams } from './merchantApi';

/** The address of the merchant service's page. It holds a token and stays out of every log. */
export function pageAddress({ mockToken, merchantId, bizLine, bizId, callbackUrl }: PageParams) {
  const json = (content: object) => encodeURIComponent(JSON.stringify(content));
  const query = {
    token: encodeURIComponent(mockToken),
    bizLine,
    ...(merchantId && { merchantId }),
    bizId,
    ...(!merchantId && { callbackUrl: encodeURIComponent(callbackUrl) }),
    permission: json(walletRights()),
    qkExtParams: json({ unitId: stores.commonStore.unitId }),
  };
  const pairs = Object.entries(query).map(([key, value]) => `${key}=${value}`);
  return AppConfig.getGoH5Config + pairs.join('&');
}
