import { AppConfig } from '../../core/AppConfig';
import { NetClient } from '../../net/NetClient';
import { operation, type Rows } from '../../net/operation';

/** The server's operations on one shop, and the search for its address. */
export const shopApi = {
  loadShop: (id: number) =>
    NetClient.post('/api.do', {
      apiKey: 'vx-mdm-org-getFull',
      id,
      wrapper: true,
      jsonParam: {},
    }),
  saveShop: operation('vx-mdm-org-saveFull'),
  loadShopQRCode: operation<Rows<{ qrContent: string }>>('vx-mdm-org-shop-qrcode-findByShopId'),
  addShopQRCode: operation('vx-mdm-org-shop-qrcode-save'),
  deleteShopQRCode: operation('vx-mdm-org-shop-qrcode-delete'),
  deleteMultipleShopQRCode: operation('vx-mdm-org-shop-qrcode-multiDelete'),

  /** Places that fit a text. The map service is another one's: it gets no session, the log no key. */
  getDetailsForSearchKey(text: string) {
    const query = new URLSearchParams({
      query: text,
      region: '全国',
      city_limit: 'false',
      output: 'json',
      ak: AppConfig.mapServiceKey,
    });
    return fetch(`${AppConfig.mapServiceUrl}/place/v2/suggestion?${query}`);
  },
};
