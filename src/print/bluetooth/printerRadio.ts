import { bluetoothPhone } from '../../platform/bluetoothPhone';
import type { Connection } from './Connection';

/** The way to this phone's printers, loaded when somebody prints or looks for one. */
export async function printerRadio(): Promise<Connection> {
  if (bluetoothPhone.createBleRadio) {
    const { BleConnection } = await import('./BleConnection');
    return BleConnection.getInstance();
  }
  const { SppConnection } = await import('./SppConnection');
  return SppConnection.getInstance();
}
