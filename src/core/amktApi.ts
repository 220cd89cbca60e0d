import { NetClient, type Params } from '../net/NetClient';

const operation =
  (apiKey: string) =>
  (params: Params = {}) =>
    NetClient.post('/api.do', { apiKey, ...params });

/** The app market's operations on the business server. */
export const amktApi = {
  findAllQuickMpAppItem: operation('vx-amkt-findAllQuickMpAppItem'),
  getMarketToken: operation('vx-amkt-getToken'),
  openAmkt: operation('vx-amkt-openAmkt'),
};
