/** Where a saved bill came from: the `srcType` of its main record. */
export const BillRecordType = {
  NormalBill: 1,
  OrderBill: 2,
  DistributionBill: 3,
  BusinessBill: 4,
  PrePayBill: 5,
  ScanBill: 6,
  CreateGoodsBill: 7,
  CollectionBill: 8,
  SaleReturnBill: 9,
  AgentBill: 10,
  RetailStoreBill: 11,
  BrandMallBill: 15,
  WrReturn: 18,
  WrStockIn: 19,
} as const;
