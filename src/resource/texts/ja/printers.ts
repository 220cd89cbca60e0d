export default {
  bluetoothStartFailed: 'Bluetoothを起動できませんでした。もう一度お試しください',
  bluetoothOffNoSearch: 'Bluetoothがオフのため、機器を検索できません',
  bluetoothDeviceNotFound: 'Bluetooth機器が見つかりません。電源が入っているか確認してください',
  bluetoothPairingFailed: 'Bluetoothのペアリングに失敗しました',
  bleConnectFailTip1:
    'Bluetooth接続に失敗しました。プリンターの電源が入っていて近くにあり、他の端末に接続されていないか確認してください',
  bluetoothDisconnectFailed: 'Bluetoothを切断できませんでした',
  bluetoothWriteFailed: 'Bluetoothでデータを送信できませんでした。もう一度お試しください。',
  bluetoothNeedsTitle: 'Bluetooth印刷に必要な設定',
  bluetoothNeedsTip: 'タップして設定し、もう一度印刷してください',
  bluetoothNeedsDone: '準備完了です。印刷できます',
  needsLocationPermission: '正確な位置情報を許可',
  needsLocationService: '位置情報をオンにする',
  needsNearbyPermission: '付近のデバイスを許可',
  needsBluetooth: 'Bluetoothをオンにする',
};
