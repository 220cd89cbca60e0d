import type { SaleFormLine, SaleFormPayWay } from '../../src/bill/saleForm';
import type { Value } from '../core/forms/form';
import type { Session } from '../core/people/session';
import type { Rec } from '../core/records/record';
import type { Sku } from '../stock/openGoods';

export interface PricedSku extends Sku {
  price: number;
  purPrice: number;
  suppId: number;
}

/** When and where a bill was entered. */
export interface Entered {
  hashKey: string;
  shopId: number;
  proDate: string;
  createdDate: string;
}

/** How the demonstration enters its bills: on the way of those that people type. */
export interface Till {
  owner: Session;
  /** Gives the answer to a call. */
  send(shop: Rec<'shop'>, apiKey: string, form: object): Value;
  head(shop: Rec<'shop'>, daysAgo: number, hour: number): Entered;
  line(sku: PricedSku, num: number, price: number, discount?: number): SaleFormLine;
  payway(shop: Rec<'shop'>, money: number, name?: string): SaleFormPayWay;
  accounts: Rec<'account'>[];
  customers: Rec<'sc_user_cust'>[];
  skus: PricedSku[];
}
