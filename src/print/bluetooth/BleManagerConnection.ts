/*
 * Finds, connects, listens to and writes to Bluetooth Low Energy devices through
 * react-native-ble-manager. Searching and connecting first wait for the adapter, which also
 * registers the library's listeners once. Scan results arrive as events and gather in the shared
 * device list, which the find methods look through. Connecting can also subscribe to what the
 * device sends, and that text goes to the observers of the base class. Writing doesn't connect by
 * itself, so the device must be connected before.
 */
import type { Peripheral, PeripheralInfo } from 'react-native-ble-manager';
import { t } from '../../core/texts/i18n';
import { timers } from '../../platform/timers';
import { PrintLog } from '../PrintLog';
import { Attempts } from './Attempts';
import { BleModuleAdapter } from './BleModuleAdapter';
import { type BluetoothDevice, Connection, type ConnectionOptions } from './Connection';
import { inTime } from './inTime';
import { searchFor } from './searchFor';

const SCAN_SECONDS = 5;
const SEARCH_MS = 1000;
/** Who asks for a device by its identifier has seen it a moment ago. */
const SHORT_SEARCH_MS = 2000;
/**
 * Finding and connecting give up this soon on a radio that is reported off; a plain discovery
 * keeps the adapter's longer limit.
 */
const OFF_LIMIT_MS = 2000;
const CONNECT_LIMIT_MS = 5000;
/** Some devices take long to say what they offer. */
const NOTIFY_LIMIT_MS = 15_000;
/**
 * Counted from the start of the whole operation, including the wait for the adapter, not from the
 * latest attempt.
 */
const RETRY_FOR_MS = 2000;
const RETRY_MS = 1000;
const MTU = 128;
/**
 * Longer data is split by the library: 300 bytes go out as 120, 120 and 60. Where the device
 * accepts an MTU of 128, 125 bytes are left after the 3-byte header, so a piece fits.
 */
const PIECE_BYTES = 120;

const logFailure = (error: Error) => PrintLog.error('BleManagerConnection:', error);

/** What a characteristic can do is listed in one of two ways. */
const can = (ability: 'Notify' | 'Write', properties: object) =>
  Array.isArray(properties) ? properties.includes(ability) : ability in properties;

/**
 * The wait for the adapter and the search after it share one clock: if the adapter takes 1 s, a
 * search of 2 s has 1 s left.
 */
const waitingSince = (startInterval: number, hasCallStart = false): ConnectionOptions => ({
  startInterval,
  hasCallStart,
});

/** Bluetooth Low Energy, as Android phones offer it: devices are known by their address. */
export class BleManagerConnection extends Connection<Peripheral> {
  /**
   * Creating it while the class loads is possible because the native module is looked up only when
   * it is used.
   */
  private static readonly instance = new BleManagerConnection();

  static getInstance() {
    return BleManagerConnection.instance;
  }

  readonly connType = 'BLEManager';

  /**
   * True from the request for a scan until the library reports its end, the request fails or the
   * adapter reports a state.
   */
  private isScanning = false;
  private hasGlobalObs = false;
  private readonly attempts = new Attempts<void>();
  private readonly adapter = new BleModuleAdapter((isOn) => this.takeState(isOn));

  private get module() {
    return this.adapter.module;
  }

  start() {
    this.setupGlobalObs();
    return this.adapter.start();
  }

  /** The library tells everything to everybody. */
  private setupGlobalObs() {
    if (this.hasGlobalObs) return;
    // Read before the flag is set: if there is no module the getter throws, and the next call can
    // still register the listeners.
    const { module } = this;
    this.hasGlobalObs = true;
    module.onDiscoverPeripheral((device) => this.offer(device));
    module.onStopScan(() => {
      this.isScanning = false;
    });
    // Each byte becomes one character, so 54, 57, 48, 49 is heard as "6901". Text with several
    // bytes to a character isn't put together here.
    module.onDidUpdateValueForCharacteristic(({ peripheral, value }) =>
      this.dispatchNotifyMessageWithId(peripheral, String.fromCharCode(...value)),
    );
    module.onDisconnectPeripheral(({ peripheral }) => this.dispatchDisconnect(peripheral));
  }

  /**
   * The scan flag is cleared first. If a scan ended with the radio and no stop event came, the
   * flag would keep later discoveries from scanning.
   */
  private takeState(isOn: boolean) {
    this.isScanning = false;
    this.dispatchStateChange(isOn);
    if (isOn) this.startDiscovery().catch(logFailure);
    else this.showList([]);
  }

  private awaitReady(options: ConnectionOptions, offLimitMs?: number) {
    this.setupGlobalObs();
    return this.adapter.awaitReady(options, offLimitMs);
  }

  // --- Finding --------------------------------------------------------------------------------

  private showList(devices: Peripheral[]) {
    this.availableDevices = devices;
    this.dispatchDeviceChangeNotify();
  }

  private offer(device: Peripheral) {
    // The scan allows duplicates, so the same device is offered again and again; the first offer
    // with a name is kept.
    if (!device.name || this.availableDevices.some(({ id }) => id === device.id)) return;
    this.showList([...this.availableDevices, device]);
  }

  async startDiscovery(options = Connection.defaultOptions()) {
    await this.awaitReady(options);
    // Done even while a scan is running, so each caller gets the list refreshed from what the
    // library already knows.
    this.showList((await this.module.getDiscoveredPeripherals()) ?? []);
    if (this.isScanning) return;
    // Set before the call is awaited, so that a second caller arriving meanwhile doesn't start
    // another scan.
    this.isScanning = true;
    try {
      await this.module.scan({ serviceUUIDs: [], seconds: SCAN_SECONDS, allowDuplicates: true });
    } catch (error) {
      this.isScanning = false;
      throw error;
    }
  }

  override async search(options?: ConnectionOptions) {
    await this.startDiscovery(options);
    // The scan call returns once scanning has begun, so the time in which devices turn up is
    // waited for here.
    await timers.sleep(SCAN_SECONDS * 1000);
  }

  async stopDiscovery() {
    if (this.adapter.isBleEnabled) await this.module.stopScan();
  }

  async findDeviceWithId(id: string, since = Date.now()) {
    await this.awaitReady(waitingSince(since), OFF_LIMIT_MS);
    for (;;) {
      const found = this.availableDevices.find((device) => device.id === id);
      if (found) return found;
      // The list is looked at before the clock. With a ready adapter that means looks at 0, 1 and
      // 2 s, and the error comes only after the third.
      if (Date.now() - since >= SHORT_SEARCH_MS) throw new Error(t('bleDeviceNotFound'));
      this.startDiscovery().catch(logFailure);
      await timers.sleep(SEARCH_MS);
    }
  }

  /** By the end of its address, since devices may differ in what they say of its beginning. */
  override async findDeviceWithMacAddress(mac: string, since = Date.now()) {
    await this.awaitReady(waitingSince(since), OFF_LIMIT_MS);
    // Dropping seven characters turns "00:11:22:33:44:55" into "2:33:44:55", which is found at
    // position 7 of a full address. A text of seven characters or fewer leaves nothing to compare,
    // is found at 0 and so matches no device.
    const end = mac.toLowerCase().slice(7);
    const find = () =>
      this.availableDevices.find((device) => this.deviceMac(device).toLowerCase().indexOf(end) > 0);
    const known = find();
    if (known) return known;

    try {
      const found = await searchFor(find, () => this.startDiscovery());
      if (found) return found;
    } finally {
      // Runs after success and failure alike. An error while stopping is only logged, so it can't
      // replace the device found or the first error.
      await this.stopDiscovery().catch(logFailure);
    }
    throw new Error(t('bleDeviceNotFound'));
  }

  deviceMac({ id }: BluetoothDevice) {
    return id;
  }

  // --- Connecting -----------------------------------------------------------------------------

  async connectWithUUID(
    id: string,
    notify = false,
    pair = false,
    options = Connection.defaultOptions(),
  ): Promise<Peripheral> {
    // Outside the try block, so an adapter that isn't ready rejects at once with what it lacks,
    // and no connection is tried again.
    await this.awaitReady(options, OFF_LIMIT_MS);
    try {
      const known = await this.connected(id);
      // The system may hold it for itself, as a keyboard; an own connection is there at once.
      await this.attempts.share(id, () => this.open(id));
      const device = known ?? (await this.connected(id));
      if (!device) throw new Error('The device is gone again');
      if (known || notify) await inTime(this.addNotify(id), NOTIFY_LIMIT_MS, '连接超时');
      return device;
    } catch (error) {
      logFailure(error as Error);
      // The attempt would go on, and keep the device from others.
      await this.module.disconnect(id).catch(() => undefined);
      // A failure 1.5 s after the start is followed by another attempt at about 2.5 s; if that
      // fails too, the error is final.
      if (Date.now() - options.startInterval >= RETRY_FOR_MS) {
        throw new Error(t('bleConnectFailTip1'));
      }
      await timers.sleep(RETRY_MS);
      // The same options go along, so the clock runs on. Fresh ones would restart it, and quick
      // failures could repeat without end.
      return this.connectWithUUID(id, notify, pair, options);
    }
  }

  private open(id: string) {
    return inTime(this.module.connect(id), CONNECT_LIMIT_MS, '连接超时');
  }

  private async connected(id: string) {
    return (await this.connectedDevices()).find((device) => device.id === id);
  }

  async connectedDevices() {
    if (!this.adapter.isBleEnabled) return [];
    return this.module.getConnectedPeripherals([]);
  }

  private async characteristicsOf(id: string) {
    // The library needs this call before it can write or subscribe, so both paths go through here,
    // even when the services were read before.
    const { characteristics = [] }: PeripheralInfo = await this.module.retrieveServices(id);
    return characteristics;
  }

  /** What scan guns read comes by the last characteristic that tells anything. */
  private async addNotify(id: string) {
    const characteristics = await this.characteristicsOf(id);
    // Codes come in more pieces from a device that refuses.
    await this.module.requestMTU(id, MTU).catch(logFailure);
    // If nothing can notify, the method still ends normally: the device stays connected but isn't
    // heard.
    const source = characteristics.findLast(({ properties }) => can('Notify', properties));
    if (source) await this.module.startNotification(id, source.service, source.characteristic);
  }

  async disconnect(device?: BluetoothDevice) {
    if (device && (await this.connected(device.id))) await this.module.disconnect(device.id);
  }

  // --- Writing --------------------------------------------------------------------------------

  async write({ id }: BluetoothDevice, data: string) {
    const characteristics = await this.characteristicsOf(id);
    const target = characteristics.find(({ properties }) => can('Write', properties));
    // Checked before anything is sent, so that a device without a writable characteristic rejects
    // instead of seeming to have received the data.
    if (!target) throw new Error(t('bluetoothDeviceBroken'));
    // Base64 is decoded to one number per byte, as the library expects: "YWJj" becomes 97, 98, 99.
    const bytes = Array.from(atob(data), (letter) => letter.charCodeAt(0));
    await this.module.write(id, target.service, target.characteristic, bytes, PIECE_BYTES);
  }
}
