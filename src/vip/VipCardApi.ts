import type { Json } from '../core/Json';
import { operation, type Rows } from '../net/operation';

/** The server's operations on membership cards. */
export const VipCardApi = {
  /** The customer who holds a card. */
  fetchCustomer: operation<Json>('vx-amkt-fetchCustomer'),
  /** People who hold the shop's card and are no customers of it yet. */
  fetchUnbindCustomer: operation<Rows<Json>>('vx-amkt-fetchUnbindCustomer'),
  listLabelByCustId: operation<Rows<{ name: string }>>('vx-amkt-listLabelByCustId'),
  createCustomer: operation<{ val: number }>('vx-amkt-createCustomer'),
};
