import { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import type { SessionStore } from '../core/stores';
import { CustomerEditorStore } from '../customer/CustomerEditorStore';
import { AccountsStore } from '../finance/AccountsStore';
import { CategoryStore } from '../goods/classes/CategoryStore';
import { PriceTypeStore } from '../goods/prices/PriceTypeStore';
import { GoodPropsStore } from '../goods/props/GoodPropsStore';
import { IndexStore } from '../home/IndexStore';
import { QuickFuncStore } from '../home/quick/QuickFuncStore';
import { MessageCenterStore } from '../message/MessageCenterStore';
import { StaffAuthStore } from '../staff/StaffAuthStore';
import { StaffStore } from '../staff/StaffStore';
import { ShopManageStore } from '../staff/shops/ShopManageStore';

/** The stores that nobody needs before the login. */
export const businessStores = {
  accountsStore: new AccountsStore(),
  categoryStore: new CategoryStore(),
  customerEditorStore: new CustomerEditorStore(),
  goodPropsStore: new GoodPropsStore(),
  indexStore: new IndexStore(),
  messageCenterStore: new MessageCenterStore(),
  priceTypeStore: new PriceTypeStore(),
  quickFuncStore: new QuickFuncStore(),
  saleEditorStore: new SaleEditorStore(),
  shopManageStore: new ShopManageStore(),
  staffAuthStore: new StaffAuthStore(),
  staffStore: new StaffStore(),
} satisfies Record<string, SessionStore>;
