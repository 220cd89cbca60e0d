import type { Params } from '../net/NetClient';
import { RequestSvc } from '../net/RequestSvc';

const operation =
  (apiKey: string) =>
  (params: Params = {}) =>
    RequestSvc.startRequest({ apiKey, ...params });

/** By style, colour and size id joined by "_". */
export type StockMap = Record<string, { stockNum: number } | undefined>;

/** The server's operations on goods. */
export const GoodsApi = {
  /** The stock of the current shop. */
  async fetchGoodsInventory(spuIds: readonly (number | string)[]): Promise<StockMap> {
    const { data } = await RequestSvc.startRequest({
      apiKey: 'vx-dres-fetchGoodsInventory',
      jsonParam: { tenantSpuIds: spuIds },
    });
    return data ?? {};
  },

  fetchGoodRepFlag: operation('vx-dres-fetchGoodRepFlag'),
  fetchSalesGoodBuyCount: operation('vx-dres-fetchSalesGoodBuyCount'),
  fetchPurchageGoodBuyCount: operation('vx-dres-fetchPurchageGoodBuyCount'),
  fetchGoodBuyRecords: operation('vx-dres-fetchGoodBuyRecords'),
  fetchGoodPurchageRecords: operation('vx-dres-fetchGoodPurchageRecords'),
  fetchSalesGoodBuyDetails: operation('vx-dres-fetchSalesGoodBuyDetails'),
  fetchPurchageGoodBuyDetails: operation('vx-dres-fetchPurchageGoodBuyDetails'),
  /** The figures of a style by shop, colour and size; `shopId` 0 asks for all shops. */
  fetchStockSheet: operation('vx-dres-stockSheet'),
  checkWhetherChainSpu: operation('vx-dres-checkWhetherChainSpu'),
};
