/** What the payment screen of a customer or supplier does. */
export const PartyPaymentType = {
  customerRecharge: 'customerRecharge',
  customerRefund: 'customerRefund',
  customerReceive: 'customerReceive',
  supplierPay: 'supplierPay',
} as const;

export type PartyPaymentType = (typeof PartyPaymentType)[keyof typeof PartyPaymentType];
