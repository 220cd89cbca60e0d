/**
 * Names bills more finely than BillType: a sale and its return have separate values. The spelling
 * follows no single pattern ('sale_return', 'chainPurchase', 'payment-bill'), so use the constants
 * instead of typing the strings.
 */
export const BillSubType = {
  SALE: 'sale',
  SALE_RETURN: 'sale_return',
  LINK: 'link',
  PURCHASE: 'purchase',
  PURCHASE_RETURN: 'purchase_return',
  PURCHASE_ORDER: 'purchaseoOrder',
  TRANSFERS_IN: 'transfers_in',
  TRANSFERS_OUT: 'transfers_out',
  SALE_ORDER: 'sale_order',
  SALE_DETAILS: 'sale_details',
  PURCHASE_DETAILS: 'purchase_details',
  STATEMENTS_DETAILS: 'statements_details',
  STATEMENTS_BATCH: 'statements_batch',
  TIMES_CARD_OPEN: 'times_card_open',
  TIMES_CARD_USE: 'times_card_use',
  CHAIN_PURCHASE: 'chainPurchase',
  PAYMENT_BILL: 'payment-bill',
  RECHARGE_BILL: 'recharge-bill',
  RECEIPT_BILL: 'receipt-bill',
} as const;

export type BillSubType = (typeof BillSubType)[keyof typeof BillSubType];
