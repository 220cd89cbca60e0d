import { operation } from '../net/operation';
import type { Json } from './Json';

/** The app market's operations on the business server. */
export const amktApi = {
  findAllQuickMpAppItem: operation<{ rows?: Json[] }>('vx-amkt-findAllQuickMpAppItem'),
  getMarketToken: operation<{ val?: string }>('vx-amkt-getToken'),
  openAmkt: operation<Json>('vx-amkt-openAmkt'),
};
