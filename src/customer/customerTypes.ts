/** What the records of a customer or supplier are about. */
export const CustomerBillType = {
  sale1: 1100,
  sale2: 1101,
  saleReturn: 1102,
  collectMoney: 1103,
  saleOrder: 1200,
  recharge: 7100,
  purchase1: 1300,
  purchase2: 1301,
  purchaseReturn: 1302,
  purchaseOrder: 1310,
  purchasePay: 5102,
} as const;
