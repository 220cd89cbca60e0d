import { UnreadSuggestionsStore } from '../ai/operations/UnreadSuggestionsStore';
import { BillType } from '../bill/BillType';
import { BillHistoryCoreStore } from '../bill/history/BillHistoryCoreStore';
import { ChainTransfersHistoryStore } from '../bill/history/transfers/ChainTransfersHistoryStore';
import {
  MoveGoodsHistoryStore,
  MoveGoodsTypes,
} from '../bill/history/transfers/MoveGoodsHistoryStore';
import { TransfersHistoryStore } from '../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../bill/history/transfers/TransfersTypes';
import { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import { WrCommonStore } from '../chain/links/WrCommonStore';
import { NewbieTaskManager } from '../components/guide/newbie/NewbieTaskManager';
import type { SessionStore } from '../core/stores';
import { VipRuleStore } from '../customer/levels/VipRuleStore';
import { PartyListsStore } from '../customer/PartyListsStore';
import { AccountsStore } from '../finance/AccountsStore';
import { OnlinePayApplyStore } from '../finance/onlinePay/OnlinePayApplyStore';
import { CategoryStore } from '../goods/classes/CategoryStore';
import { PriceTypeStore } from '../goods/prices/PriceTypeStore';
import { GoodPropsStore } from '../goods/props/GoodPropsStore';
import { HomeFiguresStore } from '../home/HomeFiguresStore';
import { QuickFuncStore } from '../home/quick/QuickFuncStore';
import { MessageCenterStore } from '../message/MessageCenterStore';
import { PurchaseEditorStore } from '../purchase/PurchaseEditorStore';
import { StaffAuthStore } from '../staff/StaffAuthStore';
import { StaffStore } from '../staff/StaffStore';
import { ShopManageStore } from '../staff/shops/ShopManageStore';
import { CheckBillEditorStore } from '../stock/check/CheckBillEditorStore';
import { TransfersEditorStore } from '../stock/shopBills/TransfersEditorStore';

/** The stores that nobody needs before the login. */
export const businessStores = {
  accountsStore: new AccountsStore(),
  categoryStore: new CategoryStore(),
  chainTransfersInHistoryStore: new ChainTransfersHistoryStore(TransfersTypes.IN),
  chainTransfersOutHistoryStore: new ChainTransfersHistoryStore(TransfersTypes.OUT),
  checkEditorStore: new CheckBillEditorStore(),
  partyLists: new PartyListsStore(),
  goodPropsStore: new GoodPropsStore(),
  homeFigures: new HomeFiguresStore(),
  messageCenterStore: new MessageCenterStore(),
  unreadSuggestions: new UnreadSuggestionsStore(),
  newbieTaskManager: NewbieTaskManager.shared(),
  moveGoodsApplyHistoryStore: new MoveGoodsHistoryStore(MoveGoodsTypes.APPLY),
  moveGoodsTransferHistoryStore: new MoveGoodsHistoryStore(MoveGoodsTypes.TRANSFER),
  onlinePayApplyStore: new OnlinePayApplyStore(),
  priceTypeStore: new PriceTypeStore(),
  purchaseEditorStore: new PurchaseEditorStore(),
  purchaseHistoryStore: new BillHistoryCoreStore(BillType.PURCHASE),
  quickFuncStore: new QuickFuncStore(),
  saleBillHistoryStore: new BillHistoryCoreStore(BillType.SALE),
  saleEditorStore: new SaleEditorStore(),
  shopManageStore: new ShopManageStore(),
  staffAuthStore: new StaffAuthStore(),
  staffStore: new StaffStore(),
  transfersEditorStore: new TransfersEditorStore(),
  transfersInHistoryStore: new TransfersHistoryStore(TransfersTypes.IN),
  transfersOutHistoryStore: new TransfersHistoryStore(TransfersTypes.OUT),
  vipStore: new VipRuleStore(),
  wrCommonStore: new WrCommonStore(),
} satisfies Record<string, SessionStore>;
