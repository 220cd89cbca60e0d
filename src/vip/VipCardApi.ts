import type { Json } from '../core/Json';
import { operation } from '../net/operation';

/** The server's operations on membership cards. */
export const VipCardApi = {
  /** The customer who holds a card. */
  fetchCustomer: operation<Json>('vx-amkt-fetchCustomer'),
  createCustomer: operation<{ val: number }>('vx-amkt-createCustomer'),
};
