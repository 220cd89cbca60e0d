import { AppConfig } from '../../core/AppConfig';
import { stores } from '../../core/stores';
import type { Params } from '../../net/NetClient';
import { operation, type Rows } from '../../net/operation';
import type { ShopCodeRow, ShopRecord, ShopRow } from './ShopRecord';

const loadShop = operation<ShopRecord>('vx-mdm-org-getFull');

/** A list of the shops that the account reaches from this device. */
function shopList(apiKey: string) {
  const list = operation<{ rows: ShopRow[] }>(apiKey);
  return (jsonParam: Params) =>
    list({
      jsonParam,
      pageSize: 0,
      deviceNo: stores.userStore.user?.loginName ?? '',
      bdomainCode: 'qtr',
    });
}

const allShops = shopList('vx-mdm-org-shop-list');
const authorisedShops = shopList('vx-mdm-org-shop-list-by-device');
const shopsBySN = shopList('vx-mdm-shop-listInMultiUnitBySn');

/** The server's operations on shops, and the search for its address. */
export const shopApi = {
  loadShop: (id: number) => loadShop({ id, wrapper: true, jsonParam: {} }),
  listShops: () => allShops({ wrapper: true, flag: 1, ignore: 1 }),
  listAuthorisedShops: () => authorisedShops({ wrapper: true, flag: 1 }),
  listShopsBySN: () => shopsBySN({ sn: stores.userStore.user?.uniCode }),
  timeZones: operation<Rows<{ id: string; name: string }>>('vx-mdm-org-timeZone-list'),
  saveShopOrder: operation('vx-mdm-org-shop-updateShowOrder'),
  saveShop: operation('vx-mdm-org-saveFull'),
  loadShopQRCode: operation<Rows<ShopCodeRow>>('vx-mdm-org-shop-qrcode-findByShopId'),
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
