/** What a list of payments between the shop and somebody holds. */
export const CustomerPayRecordsType = {
  collectMoney: 'COLLECTMONEY',
  recharge: 'RECHARGE',
  payMoney: 'PAYMONEY',
} as const;

export type CustomerPayRecordsType =
  (typeof CustomerPayRecordsType)[keyof typeof CustomerPayRecordsType];
