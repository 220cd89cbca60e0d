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
  purchaseRetrun: 1302,
  purchaseOrder: 1310,
  purchasePay: 5102,
} as const;

/** How a customer or supplier was paid. */
export const CustomerPayWay = {
  cash: 1,
  alipay: 2,
  card: 4,
  wexinpay: 256,
  onlinePay: 16384,
} as const;

/** The rows of payment and detail tables; `titleIcon` is a money account. */
export const DetailRowType = {
  normal: 'DetailRowTypeNormalNone',
  separator: 'DetailRowTypeSeparator',
  accessaryView: 'DetailRowTypeNormalAccessaryView',
  titleIcon: 'DetailRowTypeTitleIcon',
  remark: 'DetailRowTypeRemark',
  switch: 'SWITCH',
  push: 'PUSH',
} as const;

/** The rows of forms. */
export const NewRowType = {
  normal: 'normal',
  remark: 'remark',
  switch: 'switch',
  separator: 'separator',
  push: 'PUSH',
} as const;

export const kDayFormatter = 'YYYY-MM-DD';
