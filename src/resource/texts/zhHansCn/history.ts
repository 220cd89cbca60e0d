export default {
  cancelOrderAutoRefund: '作废后，在线支付的款项会自动退给顾客。确定作废吗？',
  isSureCancelBill: '确定作废该单据吗？',
  sureToCancel: '确定作废',
  payFail: '退款未完成',
  balanceNotEnough: '在线收款账户余额不足，请扫码充值，充值后自动退款并作废',
  billCancelled: '单据已作废',
};
