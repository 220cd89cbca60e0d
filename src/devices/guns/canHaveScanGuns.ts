import { bluetoothPhone } from '../../platform/bluetoothPhone';

/** Browsers have no way to them; there a gun types like a keyboard. */
export const canHaveScanGuns = () =>
  Boolean(bluetoothPhone.bleModule || bluetoothPhone.createBleRadio);
