/** What the payment screen of a customer or supplier does. */
export const DwxxPaymentType = {
  customerRecharge: 'customerRecharge',
  customerReceive: 'customerReceive',
  supplierPay: 'supplierPay',
} as const;

export type DwxxPaymentType = (typeof DwxxPaymentType)[keyof typeof DwxxPaymentType];
