/** What the application sends otherwise than the contract says, and is taken from it all the same. */
export const otherParameters = new Set([
  // Bill and sale
  // Customer and marketing
  'vx-acct-get-balanceAndScore traderId',
  // Goods, stock, purchase, orders, chain, getGoods
  'vx-config-save-dict props',
  'vx-dres-spu-propAdjust-list flag',
  'vx-dres-spu-propAdjust-list orderBy',
  'vx-dres-spu-propAdjust-list pageNo',
  'vx-dres-spu-propAdjust-list pageSize',
  'vx-dres-spu-propAdjust-list wrapper',
  'vx-rofa-chain-shop-list chainUniCode',
  // Statistics, staff, finance, settings, message and the rest
]);

/** Tests of `src` that need fields which only our own server sends: whole files, or `file: name`. */
export const testsWithOwnFields = [
  // Bill and sale
  // What the server refuses since the record has changed, and what it tells of offers meanwhile.
  'src/bill/details/staffUpdate.test.ts',
  'src/bill/refund/refund.test.ts',
  // Whether a sale was cancelled while its money was awaited.
  'src/bill/paying/settle/collectPayment.test.ts',
  'src/bill/sale/screen/terms.test.ts',
  'src/purchase/ticket/tickets.test.ts',
  // Customer and marketing
  'src/customer/points/points.test.ts',
  // Goods, stock, purchase, orders, chain, getGoods
  // What is left of an order's deposit, and whether the order has changed meanwhile.
  'src/orders/orderDelivery.test.ts',
  'src/goods/batchAdd/batchAdd.test.ts',
  'src/goods/classes/classes.test.ts',
  'src/goods/filter/goodsFilters.test.ts',
  'src/goods/list/GoodsListStore.test.ts',
  'src/goods/mall/mall.test.ts',
  // Statistics, staff, finance, settings, message and the rest
  // Several messages are read at once.
  'src/ai/operations/operations.test.ts: what was shown is read',
  // Why the bank refused.
  'src/finance/onlinePay/OnlinePayApplyStore.test.ts: refused, corrected in one photo',
  // How much another business has sent, or wishes for.
  'src/home/todo/TodoStore.test.ts: goods from another business',
  'src/home/todo/TodoStore.test.ts: wishes of another business',
  // Levels have numbers of their own, without which somebody has to choose between both lists.
  'src/shell/twoPeople.test.ts: two people change the levels',
  // Which positions somebody may give to others.
  'src/staff/positions/offers.test.ts: who isn’t the owner',
];
