import type { Params } from '../net/NetClient';
import { RequestSvc } from '../net/RequestSvc';

/** The currency in which the unit reckons. */
export const currencyApi = {
  currencyList: (params: Params = {}) =>
    RequestSvc.startRequest({ apiKey: 'vx-config-currency-list', ...params }),
  saveCurrency: (abbr: string) =>
    RequestSvc.startRequest({ apiKey: 'vx-config-currency-save', jsonParam: { abbr } }),
  getCurrentCurrency: () => RequestSvc.startRequest({ apiKey: 'vx-config-currency-get' }),
};
