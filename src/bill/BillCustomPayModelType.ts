/** Ways to pay that aren't a money account; the first two are also the `typeId` of a pay way. */
export const BillCustomPayModelType = {
  balancePay: 16,
  storedGiftPay: 33554432,
} as const;

export type BillCustomPayModelType =
  (typeof BillCustomPayModelType)[keyof typeof BillCustomPayModelType];
