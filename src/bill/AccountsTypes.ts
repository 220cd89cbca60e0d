/** The channel (`chanId`) of a money account. */
export const AccountsTypes = {
  CASH: 0,
  ALIPAY: 1,
  WECHAT: 4,
  ONLINEY_PAY: 5,
  MALL: 6,
  ONLINEY_PAY_MS: 7,
  CARD: 10000,
} as const;
