/** What the application sends otherwise than the contract says, and is taken from it all the same. */
export const otherParameters = new Set([
  // Bill and sale
  'vx-trade-pendBill-findPendSimpleBill compId',
  'vx-trade-purBill-findBill hashKey',
  'vx-trade-purBill-findBill pageNo',
  'vx-trade-purBill-findBill pageSize',
  'vx-trade-purBill-findBill proDateGte',
  'vx-trade-purBill-findBill proDateLte',
  'vx-trade-purBill-findBill shopId',
  // Customer and marketing
  'vx-acct-get-balanceAndScore traderId',
  'vx-act-getById incSpus',
  'vx-act-timeLimitDiscountAct-list incDetails',
  'vx-act-timeLimitDiscountAct-list pageSize',
  'vx-mdm-listCustForCouponV2 searchToken',
  'vx-mdm-user-cust-list pageNo',
  'vx-mdm-user-cust-list pageSize',
  'vx-rofa-finInVipRechargeBill-deleteBill id',
  'vx-rofa-finInVipRechargeBill-getBillFull id',
  'vx-rofa-getBillFull id',
  'vx-rofa-getBillFull isPend',
  'vx-rofa-sales-bill-list orderBy',
  'vx-rofa-sales-bill-list pageNo',
  'vx-rofa-sales-bill-list pageSize',
  'vx-rofa-sales-bill-list srcType',
  // Goods, stock, purchase, orders, chain, getGoods
  'vx-config-disable-dict id',
  'vx-config-enable-dict id',
  'vx-config-list-dict typeId',
  'vx-config-save-dict props',
  'vx-dres-spu-propAdjust-list flag',
  'vx-dres-spu-propAdjust-list orderBy',
  'vx-dres-spu-propAdjust-list pageNo',
  'vx-dres-spu-propAdjust-list pageSize',
  'vx-dres-spu-propAdjust-list wrapper',
  'vx-rofa-chain-shop-list chainUniCode',
  'vx-rofa-chain-shop-list pageNo',
  'vx-rofa-chain-shop-list pageSize',
  'vx-rofa-chain-spu-getChainSpuList pageNo',
  'vx-rofa-chain-spu-getChainSpuList pageSize',
  'vx-rofa-chain-spu-getChainSpuList shopId',
  'vx-rofa-chain-spu-getChainSpuList suppId',
  // Statistics, staff, finance, settings, message and the rest
  'vx-fin-simple-acct-save balMoney',
  'vx-rofa-finInExpBill-findBillWithOneDet pageNo',
  'vx-rofa-finInExpBill-findBillWithOneDet wrapper',
]);

/** Tests of `src` that need fields which only our own server sends. */
export const testsWithOwnFields = [
  // Bill and sale
  'src/bill/paying/BillPayingScreenStore.test.ts',
  'src/bill/paying/receivedMoney.test.ts',
  'src/bill/paying/shownAndBooked.test.ts',
  'src/bill/refund/refund.test.ts',
  'src/bill/sale/SaleEditorStore.test.ts',
  // Customer and marketing
  'src/customer/pay/payments.test.ts',
  'src/customer/points/points.test.ts',
  'src/marketing/activities/activities.test.ts',
  // Goods, stock, purchase, orders, chain, getGoods
  'src/chain/askGoods/askGoods.test.ts',
  'src/goods/batchAdd/batchAdd.test.ts',
  'src/goods/classes/classes.test.ts',
  'src/purchase/ticket/tickets.test.ts',
  // Statistics, staff, finance, settings, message and the rest
  'src/ai/operations/operations.test.ts',
  'src/finance/inExp/inExp.test.ts',
  'src/shell/savedOnce.test.ts',
  'src/shell/serverMessages.test.ts',
  'src/shell/twoPeople.test.ts',
];
