/** Ways to pay that aren't a money account; the first two are also the `typeId` of a pay way. */
export const BillCustomPayModelType = {
  balancePay: 16,
  storedGiftPay: 33554432,
  allReturn: -1,
} as const;

export type BillCustomPayModelType =
  (typeof BillCustomPayModelType)[keyof typeof BillCustomPayModelType];
