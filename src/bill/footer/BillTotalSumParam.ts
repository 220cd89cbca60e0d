/** Where it is kept that the user was shown how the sums of a bill open. */
export const BillTotalSumParam = {
  salesVisibleKey: 'SaleTotalSumGuideViewVisibleKey',
  purchageVisibleKey: 'PurchageTotalSumGuideViewVisibleKey',
} as const;
