/** How principal and gift money of a customer pay: as one sum or each by its own rule. */
export const PayMode = { Unopened: 0, MergePay: 1, SeparatePay: 2 } as const;

/** How much of one kind of stored money may pay; 0 stands for none at all. */
export const PayType = { CustomAmount: 1, ByReceivableRatio: 2, ByFixedAmount: 3 } as const;

export const PayPriority = { Gift: 1, StoreValue: 2 } as const;

export const PayMoneyRoundMode = { None: 0, Floor: 1 } as const;

/** The shop's rule as the server keeps it. */
export interface StoredPayRule {
  payMode: number;
  giftPayMode: number;
  giftPayValue: number | string;
  giftPayMoneyRoundMode: number;
  storeValuePayMode: number;
  storeValuePayValue: number | string;
  storeValuePayMoneyRoundMode: number;
  payPriority: number;
}
