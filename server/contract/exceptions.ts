/** What the application sends otherwise than the contract says, and is taken from it all the same. */
export const otherParameters = new Set<string>([
  // Bill and sale
  // Customer and marketing
  // Goods, stock, purchase, orders, chain, getGoods
  // Statistics, staff, finance, settings, message and the rest
]);

/** Tests of `src` about what only our own server tells: `file: name`, and the fields in which it does. */
export const ownFields: [test: string, ...fields: string[]][] = [
  // Bill and sale
  // How the sums of each account are asked for isn't settled; a list without them says so.
  ['src/bill/history/recordLists.test.ts: payments to suppliers have the money', 'accountSummary'],
  // That cancelled records are wanted too, which other servers send unless they are asked for the others.
  [
    'src/bill/history/recordLists.test.ts: recharges are summed up by account',
    'accountSummary',
    'withInvalid',
  ],
  // Whether a customer's money is enough, for who may not see how much he has, and whose hidden number gets a code.
  ['src/bill/sale/hiddenFigures.test.ts', 'due', 'custId'],
  // That nobody waits for a phone any more. Other servers have its customer owe the money from the start.
  [
    'src/bill/paying/settle/collectPayment.test.ts: who leaves with the goods though his phone',
    'becomesDebt',
  ],
  // What a suspended bill needs to go on as it was.
  [
    'src/bill/sale/screen/SaleEditorSession.test.ts: a suspended return isn’t there to be paid',
    'draftNotes',
  ],
  [
    'src/bill/sale/screen/SaleEditorSession.test.ts: goods whose receipt turns up later',
    'draftNotes',
  ],
  ['src/bill/sale/screen/SaleEditorSession.test.ts: a return that was said to be', 'draftNotes'],
  ['src/stories/exchange.test.ts: goods that gift money', 'draftNotes'],
  ['src/stories/staff.test.ts: a cashier takes the 150', 'draftNotes'],
  ['src/stories/staff.test.ts: a trainee takes the 150', 'draftNotes'],
  // Who may still say who made a sale that can't be edited.
  ['src/bill/details/staffUpdate.test.ts: a sale that can’t be edited', 'canChangeStaff'],
  // That whose a sale is can change where its goods can't.
  ['src/bill/details/saleParticulars.test.ts', 'canChangeParticulars'],
  // How many pieces a customer has of each colour and size, as long as the bill is open.
  ['src/bill/grid/grid.test.ts: a line is repriced', 'num'],
  // That a record has changed since it was read.
  ['src/purchase/ticket/tickets.test.ts: what was written down wrongly', 'ver'],
  ['src/shell/askedMeanwhile.test.ts: a transfer is cancelled in its list', 'ver'],
  ['src/shell/askedMeanwhile.test.ts: a stock check is processed in the list', 'ver'],
  // What offers and favours there are now.
  ['src/bill/sale/screen/terms.test.ts: a coupon that the customer gets', 'favours'],
  ['src/bill/sale/screen/terms.test.ts: a price that is stopped at another till', 'favours'],
  ['src/bill/sale/screen/SaleEditorSession.test.ts: what a customer has', 'favours'],
  // What of a customer's balance waits for the goods of his orders.
  ['src/bill/paying/BillPayingScreenStore.test.ts: the deposit of an order', 'orderRestMoney'],
  // Customer and marketing
  // For which orders a customer's deposits are.
  ['src/customer/file/HeldDeposits.test.tsx: the', 'deposits'],
  ['src/bill/sale/screen/PaidAlready.test.tsx: whoever', 'deposits', 'unpaidOrders'],
  // Which of them are still to be paid for.
  ['src/customer/pay/RechargeV2Screen.test.tsx: who pays for an order', 'unpaidOrders'],
  // What a customer has after a recharge.
  [
    'src/customer/pay/payments.test.ts: who has recharged reads',
    'balance',
    'storedBalance',
    'giftBalance',
  ],
  // That a recharge pays debts first, and what reaches the tier beside them.
  [
    'src/customer/pay/payments.test.ts: who recharges while he owes something',
    'paidDebt',
    'moneyForTier',
  ],
  // What is corrected after a lost answer goes over what has arrived.
  ['src/customer/memberships.test.ts: a card is paid to the cent', 'id'],
  ['src/customer/memberships.test.ts: another customer after a lost answer', 'id'],
  [
    'src/customer/page/PartyPageConfig.test.ts: a customer whose answer was lost is there once',
    'id',
  ],
  ['src/customer/edit/CustomerEditStore.test.ts: who was being typed in', 'id'],
  ['src/customer/edit/CustomerEditStore.test.ts: a new customer whose answer was lost', 'id'],
  // That somebody else has corrected the points meanwhile.
  ['src/customer/account/CustomerScoreStore.test.ts: two corrections of points', 'oldScore'],
  // That a record has changed since it was read.
  ['src/marketing/coupons/plans/CouponRuleStore.test.ts: who goes on with a rule', 'ver'],
  // Which kinds of offers may run side by side.
  ['src/marketing/activities/activities.test.ts: a discount on prices runs beside', 'actType'],
  // The names of the offers that have the goods.
  ['src/marketing/activities/activities.test.ts: an offer for all goods', 'actNames'],
  // Goods, stock, purchase, orders, chain, getGoods
  // What a customer still has to pay of his orders, and what a supplier hasn't sent yet.
  ['src/stories/bride.test.ts', 'openOrders'],
  // What others have counted today.
  [
    'src/stock/check/CheckBillEditorStore.test.ts: goods that were counted today are counted again',
    'others',
  ],
  // Which bills the goods of several suppliers became.
  ['src/purchase/purchase.test.ts: goods of two suppliers become two bills', 'ids'],
  // Who brought goods, and what he was paid for them.
  ['src/purchase/waysToBuy.test.ts', 'suppId', 'paidPrice'],
  // Which bills between businesses have certain goods.
  ['src/stock/shopBills/shopBillSearch.test.ts: a search in the list of each', 'tenantSpuId'],
  // How many pieces went where others came.
  ['src/stock/shopBills/shopBills.test.ts: where four pieces went', 'sentNum'],
  // That another business has sent goods back.
  ['src/bill/history/transfers/chainLists.test.ts: goods that were sent back', 'isSentBack'],
  // What is left of an order that went out in several parts, each rounded.
  [
    'src/orders/orderDelivery.test.ts: orders in random portions end at their own figures: rounded',
    'prepaid',
    'restMoney',
  ],
  // Whether a shop has any goods by its books.
  ['src/orders/orderDelivery.test.ts: nothing goes out that the shop', 'keepsStock'],
  ['src/orders/orderDelivery.test.ts: a shop that keeps no stock', 'keepsStock'],
  // Which sales lie in a parcel together.
  ['src/orders/shipping/shipping.test.ts: two sales that go in one parcel', 'billIds'],
  ['src/orders/shipping/shipping.test.ts: a sale that can’t go', 'billIds'],
  // What of a sale is still to be handed out.
  ['src/orders/delivery/handOut.test.ts', 'goodsToHandOut'],
  // Statistics, staff, finance, settings, message and the rest
  // Of which colour and size the records are wanted.
  [
    'src/goods/statistics/goodsStatistics.test.ts: the records of a colour and size',
    'colorId',
    'sizeId',
  ],
  // What became of each goods of a batch.
  ['src/goods/batch/goodsBatch.test.ts: what a batch did and what it couldn’t do', 'execFlag'],
  // That a paper has come out. Other servers take it for printed as soon as it is drawn.
  ['src/print/printing.test.ts: a bill counts as printed once', 'waitsForPrinter', 'isPrinted'],
  // Several messages are read at once, or those that one list shows.
  ['src/message/center/centreLists.test.ts: "all read" means what the centre lists', 'tagOneIn'],
  ['src/ai/operations/operations.test.ts: what was shown is read', 'otherIds', 'othersRead'],
  // That a transfer takes what was proposed, which somebody else may have taken meanwhile.
  ['src/ai/operations/operations.test.ts: two windows send what rests here', 'fromSuggestion'],
  // What an account began with, as long as it can be corrected.
  ['src/finance/accounts/accounts.test.ts: the cash that a shop opens with', 'openingMoney'],
  // Why the bank refused, and how long papers are valid, which has to be typed again elsewhere.
  [
    'src/finance/onlinePay/OnlinePayApplyStore.test.ts: refused, corrected in one photo',
    'reason',
    'identityNoValidity',
  ],
  // Levels have numbers of their own, without which somebody has to choose between both lists.
  ['src/shell/twoPeople.test.ts: two people change the levels', 'id', 'ver'],
  // Where a shop stands, and what its clock shows.
  ['src/staff/staff.test.ts: a shop that stands', 'timeZone', 'shopTime'],
  // Which positions somebody may give to others.
  ['src/staff/positions/offers.test.ts: who isn’t the owner', 'mayGive'],
];
