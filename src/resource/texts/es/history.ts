export default {
  cancelOrderAutoRefund:
    'El pago en línea se devolverá automáticamente al cliente. ¿Anular el documento?',
  isSureCancelBill: '¿Anular este documento?',
  sureToCancel: 'Anular',
  payFail: 'Reembolso pendiente',
  balanceNotEnough:
    'La cuenta en línea no tiene saldo suficiente. Escanee para recargarla: el reembolso se hará solo',
  billCancelled: 'Documento anulado',
};
