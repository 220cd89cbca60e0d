export default {
  bluetoothStartFailed: 'No se pudo iniciar Bluetooth. Inténtelo de nuevo',
  bluetoothOffNoSearch: 'Bluetooth está apagado y no se pueden buscar dispositivos',
  bluetoothDeviceNotFound: 'No se encontró el dispositivo Bluetooth. Compruebe que está encendido',
  bluetoothPairingFailed: 'No se pudo emparejar por Bluetooth',
  bleConnectFailTip1:
    'No se pudo conectar por Bluetooth. Compruebe que la impresora está encendida, cerca y no conectada a otro teléfono',
  bluetoothDisconnectFailed: 'No se pudo desconectar Bluetooth',
  bluetoothWriteFailed: 'No se pudieron enviar los datos por Bluetooth. ¡Inténtelo de nuevo!',
  bluetoothNeedsTitle: 'Para imprimir por Bluetooth también hace falta',
  bluetoothNeedsTip: 'Toque cada una para configurarla y vuelva a imprimir',
  bluetoothNeedsDone: 'Todo listo, ya puede imprimir',
  needsLocationPermission: 'Permitir la ubicación exacta',
  needsLocationService: 'Activar la ubicación',
  needsNearbyPermission: 'Permitir dispositivos cercanos',
  needsBluetooth: 'Activar Bluetooth',
};
