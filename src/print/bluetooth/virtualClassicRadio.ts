/*
 * Builds a ClassicRadio on top of a DeviceLab, with devices found by address. Calls that go
 * through answerOn wait for the lab and then fail if the adapter is off. Found, bonded and
 * connected devices are handed out as real BluetoothDevice records that hold this radio as their
 * module, so a write on a record ends in writeToDevice here. Bonds, connections and the listener
 * for incoming text are kept on the lab's devices, and only the discovery listeners and the mark
 * of a running search belong to the radio.
 */
import type {
  BluetoothDeviceReadEvent,
  BluetoothNativeDevice,
} from 'react-native-bluetooth-classic';
import BluetoothDevice from 'react-native-bluetooth-classic/lib/BluetoothDevice';
import type BluetoothModule from 'react-native-bluetooth-classic/lib/BluetoothModule';
import type { ClassicRadio } from '../../platform/bluetoothPhone';
import type { DeviceLab } from './DeviceLab';
import { failure } from './labFailure';
import type { VirtualDevice } from './VirtualDevice';

type DiscoveryListener = (event: { device: BluetoothNativeDevice }) => void;

/** Plays the library for classic Bluetooth. */
export function virtualClassicRadio(lab: DeviceLab): ClassicRadio {
  const discoveryListeners = new Set<DiscoveryListener>();
  let isSearching = false;

  async function answerOn(call: Parameters<DeviceLab['answer']>[0]) {
    await lab.answer(call);
    if (!lab.isAdapterOn) throw failure('BLUETOOTH_NOT_ENABLED');
  }

  // An unknown address fails with the same code as connecting to a device that is off, so a caller
  // can't tell the two apart.
  function deviceAt(address: string) {
    const device = lab.devices.find((each) => each.address === address);
    if (!device) throw failure('CONNECTION_FAILED');
    return device;
  }

  // The library's own record, whose calls come back here.
  const record = ({ address, name, bonded }: VirtualDevice): BluetoothDevice =>
    new BluetoothDevice(
      {
        id: address,
        address,
        name,
        bonded,
        rssi: 0,
        type: 'CLASSIC',
        extra: new Map(),
      } as BluetoothNativeDevice,
      radio as unknown as BluetoothModule,
    );

  // The records need the radio and the radio makes the records. This works because record reads
  // radio only when a call runs, and by then it is assigned.
  const radio = {
    isBluetoothAvailable: async () => true,
    isBluetoothEnabled: async () => {
      await lab.answer('isBluetoothEnabled');
      return lab.isAdapterOn;
    },
    requestBluetoothEnabled: async () => {
      // A question counts even if the user then refuses.
      lab.questions += 1;
      await lab.answer('requestBluetoothEnabled');
      if (!lab.allows) throw new Error('User did not enable Bluetooth');
      lab.switchAdapter(true);
      return true;
    },
    onBluetoothEnabled: (listener) => lab.on('on', listener as () => void),
    onBluetoothDisabled: (listener) => lab.on('off', listener as () => void),
    getBondedDevices: async () => {
      await answerOn('getBondedDevices');
      return lab.devices.filter(({ bonded }) => bonded).map(record);
    },
    startDiscovery: async () => {
      // A second search is refused, not joined to the first. A listener that starts one while it
      // is being told of a device gets this failure.
      if (isSearching) throw failure('BLUETOOTH_IN_DISCOVERY');
      await answerOn('startDiscovery');
      isSearching = true;
      const found = lab.devices.filter(({ isOn }) => isOn).map(record);
      // Listeners hear of every device that was found before the caller gets the same records as a
      // list.
      for (const device of found) for (const tell of discoveryListeners) tell({ device });
      isSearching = false;
      return found;
    },
    cancelDiscovery: async () => {
      await answerOn('cancelDiscovery');
      isSearching = false;
      return true;
    },
    onDeviceDiscovered: (listener) => {
      const tell = listener as DiscoveryListener;
      discoveryListeners.add(tell);
      return { remove: () => discoveryListeners.delete(tell) };
    },
    pairDevice: async (address) => {
      await answerOn('pairDevice');
      const device = deviceAt(address);
      // A refused pairing is no failure: the record comes back with bonded false, and so it does
      // for a device that is off. Callers have to look at bonded.
      device.bonded = device.isOn && lab.allows;
      return record(device);
    },
    isDeviceConnected: async (address) => {
      await answerOn('isDeviceConnected');
      // An unknown address gives false here, where the calls that use deviceAt fail.
      return lab.devices.some((each) => each.address === address && each.isConnected);
    },
    connectToDevice: async (address) => {
      await answerOn('connectToDevice');
      const device = deviceAt(address);
      if (!device.isOn) throw failure('CONNECTION_FAILED');
      device.isConnected = true;
      // A new connection starts without a listener, so onDeviceRead has to come after
      // connectToDevice or nothing is heard.
      device.listener = undefined;
      return record(device);
    },
    getConnectedDevice: async (address) => {
      await answerOn('getConnectedDevice');
      const device = deviceAt(address);
      if (!device.isConnected) throw failure('NOT_CURRENTLY_CONNECTED');
      return record(device);
    },
    getConnectedDevices: async () => {
      await answerOn('getConnectedDevices');
      return lab.devices.filter(({ isConnected }) => isConnected).map(record);
    },
    disconnectFromDevice: async (address) => {
      await answerOn('disconnectFromDevice');
      // Only the mark is taken away; drop is not called, and the listener stays until its remove
      // or the next connection.
      deviceAt(address).isConnected = false;
      return true;
    },
    onDeviceRead: (address, listener) => {
      const device = deviceAt(address);
      const hear = (data: string) => listener({ data } as BluetoothDeviceReadEvent);
      device.listener = hear;
      return {
        remove: () => {
          // Only its own listener is removed. If another onDeviceRead has replaced it meanwhile,
          // the newer one goes on hearing.
          if (device.listener === hear) device.listener = undefined;
        },
      };
    },
    // The library's records write through their module.
    writeToDevice: async (address: string, data: string) => {
      // The lab knows this call as "write", not by the name of the method.
      await answerOn('write');
      const device = deviceAt(address);
      if (!device.isConnected || !device.isOn) throw failure('WRITE_FAILED');
      // The data arrives as base64 and is turned back into one byte for each character.
      device.take(Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0)));
      return true;
    },
  } satisfies ClassicRadio & Pick<BluetoothModule, 'writeToDevice'>;

  return radio;
}
