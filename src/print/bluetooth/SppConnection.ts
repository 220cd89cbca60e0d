import type { BluetoothNativeDevice } from 'react-native-bluetooth-classic';
import { t } from '../../core/texts/i18n';
import { bluetoothPhone, type ClassicRadio } from '../../platform/bluetoothPhone';
import { timers } from '../../platform/timers';
import { PrintLog } from '../PrintLog';
import { split } from '../split';
import {
  type BluetoothDevice,
  type CancelToken,
  Connection,
  type ConnectionOptions,
} from './Connection';
import { PeripheralsError } from './PeripheralsError';
import { reportWriteFailure } from './reportWriteFailure';
import { SppAdapter } from './SppAdapter';
import { searchFor } from './searchFor';
import { untilTaken } from './untilTaken';

type Device = BluetoothNativeDevice;
type ConnectedDevice = Awaited<ReturnType<ClassicRadio['getConnectedDevice']>>;

const RETRY_MS = 1000;
const RETRY_FOR_MS = 20_000;
/** Systems give up earlier; this is for one that never answers. */
const CONNECT_LIMIT_MS = 60_000;
const PIECE_BYTES = 2048;
const AFTER_PIECE_MS = 500;
/** A printer is asked after the first piece and every third from there. */
const PIECES_PER_QUESTION = 3;
const ANSWER_LIMIT_MS = 5000;

const log = (step: string) => PrintLog.log('SPP', step);

const send = (device: ConnectedDevice, piece: string) => untilTaken(device.write(piece, 'base64'));

/** Classic Bluetooth, over which a device is like a cable. */
export class SppConnection extends Connection<Device> {
  private static readonly instance = new SppConnection();

  static getInstance() {
    return SppConnection.instance;
  }

  readonly connType = 'SPP';

  private readonly adapter = new SppAdapter((enabled) => this.dispatchStateChange(enabled));
  private readonly bReadSubscriptions = new Map<string, { remove(): void }>();

  private get radio() {
    return this.adapter.radio;
  }

  start() {
    return this.adapter.start();
  }

  // --- Finding --------------------------------------------------------------------------------

  async startDiscovery(options?: ConnectionOptions) {
    await this.adapter.checkState('startDiscovery', options);
    await this.offerPairedDevices();
    const news = this.radio.onDeviceDiscovered(({ device }) => this.offer(device));
    try {
      return await this.radio.startDiscovery();
    } catch (error) {
      const { code } = error as { code?: string };
      if (code === 'BLUETOOTH_IN_DISCOVERY') return;
      if (code === 'BLUETOOTH_NOT_ENABLED') throw new PeripheralsError(t('bluetoothOffNoSearch'));
      throw error;
    } finally {
      news.remove();
    }
  }

  private async offerPairedDevices() {
    this.availableDevices = await this.radio.getBondedDevices();
    this.dispatchDeviceChangeNotify();
  }

  private offer(device: Device) {
    if (this.availableDevices.some(({ id }) => id === device.id)) return;
    this.availableDevices = [...this.availableDevices, device];
    this.dispatchDeviceChangeNotify();
  }

  async stopDiscovery(_token?: CancelToken) {
    await this.adapter.checkState('stopDiscovery');
    const maySearch =
      !bluetoothPhone.asksForNearbyDevices || (await bluetoothPhone.mayUseNearbyDevices());
    if (maySearch) await this.radio.cancelDiscovery();
    this.dispatchDeviceChangeNotify();
  }

  /** Addresses of the same device may differ in their first two bytes. */
  async findDeviceWithId(id: string) {
    await this.adapter.checkState('findDeviceWithId');
    const end = id.toLowerCase().slice(5);
    const find = () =>
      this.availableDevices.find(({ address }) => address.toLowerCase().indexOf(end) > 0);

    const known = find();
    if (known) return known;
    await this.offerPairedDevices();
    const paired = find();
    if (paired) return paired;

    const found = await searchFor(find, () => this.startDiscovery());
    if (!found) throw new PeripheralsError(t('bluetoothDeviceNotFound'));
    return found;
  }

  deviceMac(device: BluetoothDevice) {
    return (device as Partial<Device>).address ?? device.id;
  }

  // --- Connecting -----------------------------------------------------------------------------

  override async connect(
    device: BluetoothDevice,
    notify = false,
    pair = true,
    options = Connection.defaultOptions(),
  ): Promise<BluetoothDevice> {
    await this.adapter.checkState('connect', options);
    if (await this.radio.isDeviceConnected(device.id)) return device;
    if (pair && (device as Partial<Device>).bonded === false) await this.pair(device.id);
    return this.open(this.deviceMac(device), notify, options, () =>
      this.connect(device, notify, pair, options),
    );
  }

  async connectWithUUID(
    id: string,
    notify = false,
    pair = true,
    options = Connection.defaultOptions(),
  ): Promise<Device> {
    await this.adapter.checkState('connectWithUUID', options);
    if (await this.radio.isDeviceConnected(id)) return this.radio.getConnectedDevice(id);
    if (pair) {
      const paired = await this.radio.getBondedDevices();
      if (!paired.some((device) => device.id === id)) await this.pair(id);
    }
    return this.open(id, notify, options, () => this.connectWithUUID(id, notify, pair, options));
  }

  private async pair(id: string) {
    const device = await this.radio.pairDevice(id).catch((error) => {
      PrintLog.error('SPP pair:', error);
    });
    if (!device?.bonded) throw new PeripheralsError(t('bluetoothPairingFailed'));
  }

  private async open<Opened>(
    address: string,
    notify: boolean,
    { startInterval }: ConnectionOptions,
    again: () => Promise<Opened>,
  ): Promise<Device | Opened> {
    // A phone that searches hardly has time to connect.
    await this.radio.cancelDiscovery().catch((error) => PrintLog.error('SPP search:', error));
    let connected: Device | undefined;
    try {
      connected = await Promise.race([
        this.radio.connectToDevice(address, { delimiter: '' }),
        timers.sleep(CONNECT_LIMIT_MS).then(() => undefined),
      ]);
    } catch (error) {
      PrintLog.error('SPP connect:', error as Error);
    }
    if (connected) {
      if (notify) this.listen(connected);
      return connected;
    }
    if (Date.now() - startInterval >= RETRY_FOR_MS) {
      throw new PeripheralsError(t('bleConnectFailTip1'));
    }
    await timers.sleep(RETRY_MS);
    return again();
  }

  private listen({ id, address }: Device) {
    this.bReadSubscriptions.get(id)?.remove();
    const subscription = this.radio.onDeviceRead(address, ({ data }) =>
      this.dispatchNotifyMessageWithId(id, data),
    );
    this.bReadSubscriptions.set(id, subscription);
  }

  async disconnect(device?: BluetoothDevice) {
    await this.adapter.checkState('disconnect');
    if (!device || !(await this.radio.isDeviceConnected(device.id))) return;
    try {
      return await this.radio.disconnectFromDevice(this.deviceMac(device));
    } catch (error) {
      PrintLog.error('SPP disconnect:', error as Error);
      throw new Error(t('bluetoothDisconnectFailed'));
    }
  }

  async connectedDevices() {
    await this.adapter.checkState('connectedDevices');
    return this.radio.getConnectedDevices();
  }

  // --- Writing --------------------------------------------------------------------------------

  async write(
    device: BluetoothDevice,
    data: string,
    speed = 4,
    onProgress?: (fraction: number) => void,
    chunks?: string[],
  ) {
    await this.adapter.checkState('write');
    if (!(await this.radio.isDeviceConnected(device.id))) await this.connect(device);
    const pieces = chunks ?? split(data, PIECE_BYTES * speed);
    try {
      const connected = await this.radio.getConnectedDevice(device.id);
      // Only who listens hears the printer's answers.
      if (chunks) this.listen(connected);
      for (const [place, piece] of pieces.entries()) {
        await send(connected, piece);
        await timers.sleep(AFTER_PIECE_MS);
        if (chunks && place % PIECES_PER_QUESTION === 0) await this.awaitPrinter(connected);
        onProgress?.((place + 1) / pieces.length);
      }
      log(`write: ${pieces.length}`);
    } catch (error) {
      reportWriteFailure('Android', device, error as Error);
      // The next job needs a new connection: over this one it would fail, too.
      await this.radio.disconnectFromDevice(device.id).catch(() => undefined);
      throw new Error(t('bluetoothWriteFailed'));
    }
  }

  /** Printers that know the question answer it when they have room for more. */
  private async awaitPrinter(device: ConnectedDevice) {
    const number = Math.floor(Math.random() * 8);
    let stopListening = () => {};
    const answered = new Promise<void>((resolve) => {
      stopListening = this.addNotifyObs(device, (text) => {
        if (text.endsWith(`S${String.fromCharCode(number)}`)) resolve();
      });
    });
    try {
      await send(device, btoa(String.fromCharCode(16, 7, number)));
      await Promise.race([answered, timers.sleep(ANSWER_LIMIT_MS)]);
    } finally {
      stopListening();
    }
  }
}
