export default {
  chainShops: 'Магазины сети',
  ownShops: 'Свои магазины',
  operator: 'Ответственный',
  salesperson: 'Продавцы',
  chooseShop: 'Выберите магазины',
  remeberLastSel: 'Запомнить выбор',
  saleSplitEvenly: 'Продажа делится поровну между выбранными продавцами',
  lastTime: 'В прошлый раз: %{names}',
  chooseAgain: 'Выбрать снова',
  confirmCount: 'Выбрать (%{count})',
};
