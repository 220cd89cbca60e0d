export default {
  feedbackBtn: 'Отзыв',
  feedbackThanks: 'Спасибо за отзыв',
  copyLink: 'Скопировать ссылку',
  openedElsewhere: 'Открыто в другом приложении',
  alipayNotInstalled: 'Alipay не установлен',
  positionNotFound: 'Местоположение не найдено: введите адрес вручную',
  locationPermissionNotEnabled: 'Нет доступа к местоположению',
  sharingMissing: 'Это устройство не умеет делиться',
};
