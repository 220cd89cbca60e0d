/** What the payment screen of a party is opened for. */
export const CustomerPayMode = {
  /** The shop pays a supplier. */
  payMoney: 'payMoney',
  /** A customer pays in money for later purchases. */
  rechargeMoney: 'rechargeMoney',
  /** A customer pays debts. */
  collectMoney: 'collectMoney',
} as const;

export type CustomerPayMode = (typeof CustomerPayMode)[keyof typeof CustomerPayMode];
