/** Where it is kept that the user was shown how the sums of a bill open. */
export const BillTotalSumParam = {
  salesVisibleKey: 'SaleTotalSumGuideViewVisibleKey',
  purchaseVisibleKey: 'PurchageTotalSumGuideViewVisibleKey',
} as const;
