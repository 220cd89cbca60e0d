import type { AccountsStore } from '../finance/AccountsStore';
import type { PriceTypeStore } from '../goods/prices/PriceTypeStore';
import type { GoodPropsStore } from '../goods/props/GoodPropsStore';
import type { UserStore } from '../net/UserStore';
import type { CommonStore } from './CommonStore';

/** The long-lived stores. The shell fills this object once, when the code loads. */
export interface Stores {
  commonStore: CommonStore;
  userStore: UserStore;
  accountsStore: AccountsStore;
  goodPropsStore: GoodPropsStore;
  priceTypeStore: PriceTypeStore;
}

export const stores = {} as Stores;
