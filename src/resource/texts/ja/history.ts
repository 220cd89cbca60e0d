export default {
  cancelOrderAutoRefund: '無効にすると、オンライン決済分は自動で返金されます。よろしいですか？',
  isSureCancelBill: 'この伝票を無効にしますか？',
  sureToCancel: '無効にする',
  payFail: '返金は未完了です',
  balanceNotEnough: 'オンライン口座の残高が不足しています。コードから入金すると自動で返金されます',
  billCancelled: '伝票を無効にしました',
};
