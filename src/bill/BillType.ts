/** What kind of bill a screen, a printer or a saved setting deals with. */
export const BillType = {
  SALE: 'sale',
  PURCHASE: 'purchase',
  CHECK: 'check',
  PAY: 'pay',
  RECEIPT: 'receipt',
  RECHARGE: 'recharge',
  TAG: 'tag',
  TRANSFERS: 'transfers',
  ORDER: 'order',
  PZM: 'PZM',
  STATEMENTS: 'statements',
  PURCHASE_ORDER: 'purchase_order',
  SUMMARY: 'summary',
  APPLY: 'apply',
  BOX_LABEL: 'box_label',
  TIMES_CARD: 'time_card',
  SCAN_STORAGE: 'SCAN_STORAGE',
  OPEN_SVIP: 'OPEN_SVIP',
} as const;

export type BillType = (typeof BillType)[keyof typeof BillType];
