export default {
  cancelOrderAutoRefund: 'The online payment goes back to the customer by itself. Cancel the bill?',
  isSureCancelBill: 'Cancel this bill?',
  sureToCancel: 'Cancel the bill',
  payFail: 'Refund not done yet',
  balanceNotEnough:
    'The online account lacks money. Scan to top it up: the refund follows by itself',
  billCancelled: 'Bill cancelled',
};
