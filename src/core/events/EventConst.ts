/** Events that come from outside the screens, such as a message of the server. */
export const EventConst = {
  PositionRefreshEvent: 'PositionRefreshEvent',
  /** A list of what was paid back: `op`, `billId` and `billType`. */
  RefundRecharge: 'refund_recharge',
  /** A list whose first value tells whether online collection is open. */
  EPaymentStatus: 'ePayment_status',
} as const;
