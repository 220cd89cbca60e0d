/** The channel (`chanId`) of a money account. */
export const AccountsTypes = {
  CASH: 0,
  ALIPAY: 1,
  WECHAT: 4,
  ONLINE_PAY: 5,
  MALL: 6,
  ONLINE_PAY_MS: 7,
  CARD: 10000,
} as const;
