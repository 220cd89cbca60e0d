export default {
  cancelOrderAutoRefund: '作廢後，線上支付的款項會自動退給顧客。確定作廢嗎？',
  isSureCancelBill: '確定作廢該單據嗎？',
  sureToCancel: '確定作廢',
  payFail: '退款未完成',
  balanceNotEnough: '線上收款帳戶餘額不足，請掃碼儲值，儲值後自動退款並作廢',
  billCancelled: '單據已作廢',
};
