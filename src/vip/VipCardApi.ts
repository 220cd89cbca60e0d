import type { Params } from '../net/NetClient';
import { RequestSvc } from '../net/RequestSvc';

const operation =
  (apiKey: string) =>
  (params: Params = {}) =>
    RequestSvc.startRequest({ apiKey, ...params });

/** The server's operations on membership cards. */
export const VipCardApi = {
  /** The customer who holds a card. */
  fetchCustomer: operation('vx-amkt-fetchCustomer'),
  createCustomer: operation('vx-amkt-createCustomer'),
};
