export default {
  colon: ': ',
  encryptionFailed: 'Ошибка шифрования, обратитесь в поддержку',
  pictureUnusable: 'Браузер не может обработать этот снимок. Выберите JPG или PNG поменьше.',
  linkOpensInShopOnly: 'Эта ссылка открывается только на телефонах в Wi-Fi магазина',
  codeOpensHereOnly:
    'Телефоны покупателей пока не открывают ссылки магазина: его сервер отвечает только на этом компьютере. Кто его установил, может запустить его командой npm start -- --open',
  saveSuccess: 'Сохранено',
  syncData: 'Синхронизация',
  syncFinish: 'Синхронизация завершена',
  printConfigPrinterDataMissing: 'Нет данных о принтере, настроить печать нельзя',
  cloudScannerCannotGeneratePrintConfig: 'Облачный сканер нельзя настроить для печати',
  printConfigUnknownConnectType: 'Неизвестный тип подключения принтера',
  cloudBoxCodeMissingCannotGeneratePrintConfig:
    'У облачного блока нет номера, настроить печать нельзя',
  cloudBoxPrinterTypeMissingCannotGeneratePrintConfig:
    'Неизвестна модель принтера облачного блока, настроить печать нельзя',
  bluetoothMacMissingCannotGeneratePrintConfig:
    'У Bluetooth-принтера нет адреса, настроить печать нельзя',
  printSceneBill: 'Чеки',
  printSceneBarcode: 'Этикетки',
  printSceneBox: 'Упаковочные листы',
  printSceneExpress: 'Накладные доставки',
  saveAnother: 'Если нужна ещё одна запись, подтвердите снова.',
  savedBefore: 'Отправленное в прошлый раз уже сохранено, проверьте.',
  savedAndTakenBack:
    'Отправленное в прошлый раз было сохранено, а затем отменено. Если оно всё ещё нужно, подтвердите снова.',
  savedAndChanged: 'Отправленное в прошлый раз сохранено, а затем кем-то изменено, проверьте.',
  savedNotCorrected: 'Это сохранено, но ваши последующие изменения не сохранены:',
  saveUnclear:
    'Сервер не ответил, возможно, данные уже сохранены. Повторите попытку, чтобы убедиться: одно и то же сохраняется только один раз.',
};
