export default {
  feedbackBtn: 'Отзыв',
  feedbackThanks: 'Спасибо за отзыв',
  copyLink: 'Скопировать ссылку',
  alipayNotInstalled: 'Alipay не установлен',
  locationPermissionNotEnabled: 'Нет доступа к местоположению',
  sharingMissing: 'Это устройство не умеет делиться',
};
