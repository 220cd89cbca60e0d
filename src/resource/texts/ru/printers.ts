export default {
  bluetoothStartFailed: 'Не удалось запустить Bluetooth. Повторите попытку',
  bluetoothOffNoSearch: 'Bluetooth выключен, устройства не найти',
  bluetoothDeviceNotFound: 'Устройство Bluetooth не найдено. Проверьте, включено ли оно',
  bluetoothPairingFailed: 'Не удалось выполнить сопряжение Bluetooth',
  bleConnectFailTip1:
    'Не удалось подключиться по Bluetooth. Проверьте, что принтер включён, находится рядом и не подключён к другому телефону',
  bluetoothDisconnectFailed: 'Не удалось отключить Bluetooth',
  bluetoothWriteFailed: 'Не удалось отправить данные по Bluetooth. Повторите попытку!',
  bluetoothNeedsTitle: 'Для печати по Bluetooth ещё нужно',
  bluetoothNeedsTip: 'Нажмите, чтобы настроить, затем повторите печать',
  bluetoothNeedsDone: 'Всё готово, можно печатать',
  needsLocationPermission: 'Разрешить точное местоположение',
  needsLocationService: 'Включить геолокацию',
  needsNearbyPermission: 'Разрешить устройства поблизости',
  needsBluetooth: 'Включить Bluetooth',
};
