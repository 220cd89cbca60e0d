export default {
  bluetoothStartFailed: 'Bluetooth could not be started. Please try again',
  bluetoothOffNoSearch: 'Bluetooth is off, so no devices can be found',
  bluetoothDeviceNotFound:
    'The Bluetooth device was not found. Please check that it is switched on',
  bluetoothPairingFailed: 'Bluetooth pairing failed',
  bleConnectFailTip1:
    'Bluetooth connection failed. Please check that the printer is on, nearby and not connected to another phone',
  bluetoothDisconnectFailed: 'Bluetooth could not be disconnected',
  bluetoothWriteFailed: 'The data could not be sent over Bluetooth. Please try again!',
  bluetoothNeedsTitle: 'Bluetooth printing also needs',
  bluetoothNeedsTip: 'Tap each one to set it up, then print again',
  bluetoothNeedsDone: 'All set, you can print now',
  needsLocationPermission: 'Allow precise location',
  needsLocationService: 'Switch on location',
  needsNearbyPermission: 'Allow nearby devices',
  needsBluetooth: 'Switch on Bluetooth',
};
