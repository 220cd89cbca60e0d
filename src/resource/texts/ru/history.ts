export default {
  cancelOrderAutoRefund: 'Онлайн-оплата автоматически вернётся покупателю. Аннулировать чек?',
  isSureCancelBill: 'Аннулировать этот чек?',
  sureToCancel: 'Аннулировать',
  payFail: 'Возврат не завершён',
  balanceNotEnough: 'На онлайн-счёте не хватает денег. Пополните его по коду: возврат пройдёт сам',
  billCancelled: 'Чек аннулирован',
};
