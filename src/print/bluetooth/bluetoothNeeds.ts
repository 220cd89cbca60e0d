import { bluetoothPhone } from '../../platform/bluetoothPhone';

export type BluetoothNeeds = Awaited<ReturnType<typeof bluetoothNeeds>>;

/** What Bluetooth needs of the phone and its user, with whether it is there. */
export async function bluetoothNeeds() {
  const { radio, asksForNearbyDevices } = bluetoothPhone;
  const [locationPermissionEnable, permissionEnable, locationServiceEnable, bleEnable] =
    await Promise.all([
      bluetoothPhone.mayLocate(),
      !asksForNearbyDevices || bluetoothPhone.mayUseNearbyDevices(),
      bluetoothPhone.isLocationServiceOn(),
      radio?.isBluetoothEnabled() ?? false,
    ]);
  return { locationPermissionEnable, permissionEnable, locationServiceEnable, bleEnable };
}

export const hasAllForBluetooth = async () => Object.values(await bluetoothNeeds()).every(Boolean);
