import type { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import type { SaleLists } from '../bill/sale/SaleLists';
import type { AccountsStore } from '../finance/AccountsStore';
import type { PriceTypeStore } from '../goods/prices/PriceTypeStore';
import type { GoodPropsStore } from '../goods/props/GoodPropsStore';
import type { UserStore } from '../net/UserStore';
import type { CommonStore } from './CommonStore';

/** The long-lived stores. The shell fills this object once, when the code loads. */
export interface Stores extends Partial<SaleLists> {
  commonStore: CommonStore;
  userStore: UserStore;
  accountsStore: AccountsStore;
  goodPropsStore: GoodPropsStore;
  priceTypeStore: PriceTypeStore;
  saleEditorStore: SaleEditorStore;
}

export const stores = {} as Stores;
