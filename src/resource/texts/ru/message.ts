export default {
  feedbackBtn: 'Отзыв',
  feedbackThanks: 'Спасибо за отзыв',
  copyLink: 'Скопировать ссылку',
  openedElsewhere: 'Открыто в другом приложении',
  alipayNotInstalled: 'Alipay не установлен',
  locationPermissionNotEnabled: 'Нет доступа к местоположению',
  sharingMissing: 'Это устройство не умеет делиться',
};
