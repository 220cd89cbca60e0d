/*
 * Builds a BleModule on top of a DeviceLab: calls read and change the lab's devices, and news goes
 * out through sets of observers that live as long as the module. Calls that go through answerOn
 * first wait for the lab and then fail if the adapter is off. The usual path is start, scan,
 * connect, retrieveServices, then startNotification and write, with devices found by their
 * address. connect and startNotification leave callbacks on the device, and through these its
 * later drops and answers come back as news.
 */
import type { BleState, Peripheral, PeripheralInfo } from 'react-native-ble-manager';
import type { BleModule } from '../../platform/bluetoothPhone';
import type { DeviceLab } from './DeviceLab';
import { failure } from './labFailure';
import { Observers } from './Observers';
import type { VirtualDevice } from './VirtualDevice';

const MAKER = '180A';
const SERVICE = 'FF00';
const SOURCE = 'FF01';
const TARGET = 'FF02';

/** Plays the library for Bluetooth Low Energy on Android, which tells everybody everything. */
export function virtualBleModule(lab: DeviceLab): BleModule {
  const found = new Observers<[Peripheral]>();
  const stops = new Observers<[{ status: number }]>();
  const states = new Observers<[{ state: BleState }]>();
  const values = new Observers<
    [{ peripheral: string; service: string; characteristic: string; value: number[] }]
  >();
  const drops = new Observers<[{ peripheral: string }]>();
  const seen = new Map<string, Peripheral>();

  // Turns a set of observers into a subscribing method of the library: whatever add gives back
  // becomes the remove of the subscription.
  const following =
    <News>(observers: Observers<[News]>) =>
    (listener: (news: News) => void) =>
      ({ remove: observers.add(listener) }) as ReturnType<BleModule['onStopScan']>;

  const tellState = () => states.tell({ state: (lab.isAdapterOn ? 'on' : 'off') as BleState });

  // The adapter is looked at after the wait, so a call also fails if Bluetooth was switched off
  // while it was waiting.
  async function answerOn(call: Parameters<DeviceLab['answer']>[0]) {
    await lab.answer(call);
    if (!lab.isAdapterOn) throw failure('Bluetooth not enabled');
  }

  function deviceAt(address: string) {
    const device = lab.devices.find((each) => each.address === address);
    if (!device) throw failure('Peripheral not found');
    return device;
  }

  const record = ({ address, name }: VirtualDevice): Peripheral => ({
    id: address,
    name,
    rssi: -50,
    advertising: {},
  });

  /** A phone hears them again and again; here that is at the begin of a scan and at its end. */
  function report() {
    // Devices that are off or connected are passed over, but stay in seen if an earlier scan heard
    // them. As seen goes by address, the second report replaces a record instead of doubling it.
    for (const device of lab.devices) {
      if (!device.isOn || device.isConnected) continue;
      seen.set(device.address, record(device));
      found.tell(record(device));
    }
  }

  return {
    async start() {
      await lab.answer('start');
      // From here on the switching of the adapter is told by itself; before start, only checkState
      // tells the state.
      lab.on('on', tellState);
      lab.on('off', tellState);
    },
    async checkState() {
      tellState();
      return (lab.isAdapterOn ? 'on' : 'off') as BleState;
    },
    async enableBluetooth() {
      // Counted before the answer, so that a refused question counts as well.
      lab.questions += 1;
      await lab.answer('enableBluetooth');
      if (!lab.allows) throw failure('User refused to enable');
      lab.switchAdapter(true);
    },
    async scan() {
      await answerOn('scan');
      report();
      // scan resolves after the first report, and the end is told five seconds later. A device
      // switched on in between is found by the second report. Here the status is 10, after
      // stopScan it is 0.
      setTimeout(() => {
        report();
        stops.tell({ status: 10 });
      }, 5000);
    },
    async stopScan() {
      await answerOn('stopScan');
      stops.tell({ status: 0 });
    },
    getDiscoveredPeripherals: async () => [...seen.values()],
    async getConnectedPeripherals() {
      await answerOn('getConnectedPeripherals');
      // A keyboard that is on is listed although this app never connected it, so a caller can't
      // take everything in this list for a printer.
      return lab.devices
        .filter(({ isConnected, isOn, isKeyboard }) => isConnected || (isOn && isKeyboard))
        .map(record);
    },
    async connect(address) {
      await answerOn('connect');
      const device = deviceAt(address);
      if (!device.isOn) throw failure('Connection error');
      device.isConnected = true;
      // Set anew by each connect, so that a drop is told with the address that was connected.
      device.onDrop = () => drops.tell({ peripheral: address });
    },
    async disconnect(address) {
      await answerOn('disconnect');
      deviceAt(address).drop();
    },
    async retrieveServices(address) {
      await answerOn('retrieveServices');
      const device = deviceAt(address);
      if (!device.isConnected) throw failure('Device is not connected');
      // A device that isn't writable lacks FF02 and keeps the other two, so a search for a place
      // to write finds none.
      const characteristics = [
        { service: MAKER, characteristic: '2A29', properties: { Read: 'Read' } },
        { service: SERVICE, characteristic: SOURCE, properties: { Notify: 'Notify' } },
        { service: SERVICE, characteristic: TARGET, properties: { Write: 'Write' } },
      ].filter(({ characteristic }) => device.isWritable || characteristic !== TARGET);
      return { ...record(device), characteristics } as PeripheralInfo;
    },
    requestMTU: async (_address, mtu) => mtu,
    async startNotification(address, service, characteristic) {
      await answerOn('startNotification');
      deviceAt(address).listener = (text) => {
        // The library gives bytes as plain numbers: the text "OK" arrives as [79, 75].
        const value = Array.from(text, (letter) => letter.charCodeAt(0));
        values.tell({ peripheral: address, service, characteristic, value });
      };
    },
    async write(address, _service, _characteristic, data) {
      await answerOn('write');
      deviceAt(address).take(Uint8Array.from(data));
    },
    onDidUpdateState: following(states),
    onDiscoverPeripheral: following(found),
    onStopScan: following(stops),
    onDidUpdateValueForCharacteristic: following(values),
    onDisconnectPeripheral: following(drops),
  } as BleModule;
}
