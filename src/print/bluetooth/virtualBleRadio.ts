/*
 * Builds a BleRadio on top of a DeviceLab, in which devices go by the id from iPhoneIdOf instead
 * of their address. Async calls wait for the lab, fail with a numbered problem if the adapter is
 * off, and then look up the device. A caller scans, connects, discovers and lists services and
 * characteristics, and then monitors and writes. Scans are kept apart by one counter, while drops
 * and incoming text travel through the onDrop and listener callbacks on the device itself.
 */
import type { Characteristic, Device, Service, State } from 'react-native-ble-plx';
import type { BleRadio } from '../../platform/bluetoothPhone';
import type { DeviceLab } from './DeviceLab';
import type { VirtualDevice } from './VirtualDevice';

const DROPPED = 201;
const NOT_FOUND = 204;
const NOT_CONNECTED = 205;
const TIMED_OUT = 3;
const IS_OFF = 102;

/**
 * The number is in the message too, but callers can tell failures apart by errorCode, as with the
 * library's own errors.
 */
const problem = (errorCode: number) =>
  Object.assign(new Error(`Problem ${errorCode}`), { errorCode });

/** An iPhone has a name of its own for each device. */
export const iPhoneIdOf = ({ address }: VirtualDevice) =>
  `B1E0CAFE-0000-4000-8000-${address.replaceAll(':', '')}`;

/**
 * The keys are also the answer of servicesForDevice, so a service added here is listed without
 * further changes.
 */
const SERVICES: Record<string, Partial<Characteristic>[]> = {
  '180A': [{ uuid: '2A29', isWritableWithResponse: false, isNotifiable: false }],
  FF00: [
    { uuid: 'FF01', isWritableWithResponse: false, isNotifiable: true },
    { uuid: 'FF02', isWritableWithResponse: true, isNotifiable: false },
  ],
};

/** Plays the library for Bluetooth Low Energy on iPhones. */
export function virtualBleRadio(lab: DeviceLab): BleRadio {
  // A permission that was given before stays, even if the lab allows nothing now. Otherwise the
  // lab's present answer decides, once, when the radio is made.
  lab.mayUseNearbyDevices ||= lab.allows;

  const state = () => {
    if (!lab.mayUseNearbyDevices) return 'Unauthorized' as State;
    return (lab.isAdapterOn ? 'PoweredOn' : 'PoweredOff') as State;
  };

  async function answerOn(call: Parameters<DeviceLab['answer']>[0]) {
    await lab.answer(call);
    if (!lab.isAdapterOn) throw problem(IS_OFF);
  }

  function deviceOf(id: string) {
    const device = lab.devices.find((each) => iPhoneIdOf(each) === id);
    if (!device) throw problem(NOT_FOUND);
    return device;
  }

  // An unknown id fails with 204 before the connection is looked at; a known device without one
  // fails with 205.
  function connected(id: string) {
    const device = deviceOf(id);
    if (!device.isConnected) throw problem(NOT_CONNECTED);
    return device;
  }

  const record = (device: VirtualDevice, manufacturerData: string | null = null) =>
    ({ id: iPhoneIdOf(device), name: device.name, manufacturerData }) as Device;

  /** Two bytes say who made it, the others are its address. */
  function advertised(device: VirtualDevice) {
    // Each part of the address is read as hexadecimal, so "1F" becomes 31. With the two bytes in
    // front, six parts make eight bytes, which travel as base64. A device that doesn't tell its
    // address has null instead.
    const bytes = device.address.split(':').map((byte) => Number.parseInt(byte, 16));
    return record(device, device.tellsAddress ? btoa(String.fromCharCode(1, 2, ...bytes)) : null);
  }

  /** Raised whenever a search begins or ends. */
  let search = 0;

  return {
    onStateChange(listener, isAskedNow) {
      const tell = () => listener(state());
      const subscriptions = [lab.on('on', tell), lab.on('off', tell)];
      // The first news waits for a microtask, so the caller already holds the subscription when
      // its listener is called.
      if (isAskedNow) Promise.resolve().then(tell);
      return { remove: () => subscriptions.forEach((each) => void each.remove()) };
    },
    async startDeviceScan(_services, _options, listener) {
      await answerOn('startDeviceScan');
      search += 1;
      // The scan remembers its number. If it began as 1, a stop or another start raises search to
      // 2, and the next report of scan 1 ends without setting a new timer.
      const own = search;
      function report() {
        // Switching the adapter off ends the scan for good: no timer is set any more, and
        // switching it on again needs a new startDeviceScan.
        if (own !== search || !lab.isAdapterOn) return;
        // Who is connected keeps silent.
        for (const device of lab.devices) {
          if (device.isOn && !device.isConnected) listener(null, advertised(device));
        }
        setTimeout(report, 1000);
      }
      report();
    },
    async stopDeviceScan() {
      await answerOn('stopDeviceScan');
      search += 1;
    },
    async isDeviceConnected(id) {
      await answerOn('isDeviceConnected');
      return lab.devices.some((each) => iPhoneIdOf(each) === id && each.isConnected);
    },
    async connectToDevice(id) {
      await answerOn('connectToDevice');
      const device = deviceOf(id);
      if (!device.isOn) throw problem(TIMED_OUT);
      device.isConnected = true;
      return record(device);
    },
    async cancelDeviceConnection(id) {
      await answerOn('cancelDeviceConnection');
      const device = connected(id);
      device.drop();
      return record(device);
    },
    onDeviceDisconnected(id, listener) {
      const device = deviceOf(id);
      // A device has one place for this callback, so a later registration replaces an earlier one.
      device.onDrop = () => listener(null, record(device));
      return {
        remove() {
          device.onDrop = undefined;
        },
      };
    },
    async discoverAllServicesAndCharacteristicsForDevice(id) {
      await answerOn('discoverAllServicesAndCharacteristicsForDevice');
      return record(connected(id));
    },
    async servicesForDevice(id) {
      await answerOn('servicesForDevice');
      connected(id);
      return Object.keys(SERVICES).map((uuid) => ({ uuid }) as Service);
    },
    async characteristicsForDevice(id, serviceUUID) {
      await answerOn('characteristicsForDevice');
      const { isWritable } = connected(id);
      // Without isWritable, FF00 is left with FF01 alone, while 180A gives the same answer either
      // way. The service must be one of the keys of SERVICES.
      return SERVICES[serviceUUID]
        .filter(({ isWritableWithResponse }) => isWritable || !isWritableWithResponse)
        .map((characteristic) => ({ ...characteristic, serviceUUID }) as Characteristic);
    },
    monitorCharacteristicForDevice(id, _service, _uuid, listener) {
      const device = connected(id);
      // Several monitors can listen to one device: the new one calls the former first, and its
      // removal puts the former back.
      const { listener: former } = device;
      device.listener = (text) => {
        former?.(text);
        // Values travel as base64. btoa takes characters up to code 255 only, so the text must
        // stay within that range.
        listener(null, { value: btoa(text) } as Characteristic);
      };
      return {
        remove() {
          device.listener = former;
        },
      };
    },
    async writeCharacteristicWithResponseForDevice(id, _service, uuid, value) {
      await answerOn('writeCharacteristicWithResponseForDevice');
      const device = connected(id);
      // Whatever goes wrong while the device takes the bytes reaches the caller as 201, and the
      // original error is not passed on.
      try {
        device.take(Uint8Array.from(atob(value), (letter) => letter.charCodeAt(0)));
      } catch {
        throw problem(DROPPED);
      }
      return { uuid } as Characteristic;
    },
  };
}
