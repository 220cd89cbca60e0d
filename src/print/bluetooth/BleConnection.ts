/*
 * Finds, connects and writes to Bluetooth devices through the radio that `BleAdapter` owns. A scan
 * fills the list of available devices; a connection enters `_connectedDevices` once its services
 * are known and leaves it through `drop` when the radio reports the end. Jobs first wait for the
 * adapter, and a write gets its connection before it looks for a characteristic to write to.
 * Searches share one scan by counting seekers, and simultaneous connections to one device share an
 * attempt.
 */
import type { BleError, Device as PlxDevice, Subscription } from 'react-native-ble-plx';
import { type TextKey, t } from '../../core/texts/i18n';
import { timers } from '../../platform/timers';
import { PrintLog } from '../PrintLog';
import { split } from '../split';
import { Attempts } from './Attempts';
import { addressIn } from './addressIn';
import { BleAdapter } from './BleAdapter';
import { type BluetoothDevice, Connection } from './Connection';
import { inTime } from './inTime';
import { reportWriteFailure } from './reportWriteFailure';
import { searchFor } from './searchFor';
import { untilTaken } from './untilTaken';

type Device = Pick<PlxDevice, 'id' | 'name' | 'manufacturerData'>;

/**
 * A job of 300 bytes goes out as 120, 120 and 60.
 */
const PIECE_BYTES = 120;
const CONNECT_LIMIT_MS = 20_000;
/**
 * Measured from `startInterval` and looked at after a failed try, so a try that began in time may
 * end later.
 */
const RETRY_FOR_MS = 20_000;
const RETRY_MS = 1000;
const SEARCH_MS = 12_000;

/** It went while it was spoken to, or before. */
const DROPPED = [201, 205];

/** Why a connection failed, by the library's codes. */
const REASONS: Record<number, TextKey> = {
  2: 'bleConnectFailTip1',
  3: 'bleConnectFailTip1',
  101: 'bluetoothNotAllowed',
  102: 'bluetoothIsOff',
};

/**
 * An error whose code isn't listed, or that has none, as after a time limit, gets the general
 * text.
 */
const transError = ({ errorCode }: BleError) =>
  new Error(t(REASONS[errorCode] ?? 'bluetoothForgetDevice'));

const logFailure = (error: Error) => PrintLog.error('BleConnection:', error);

/** Bluetooth Low Energy, as iPhones offer it. They keep a device's address to themselves. */
export class BleConnection extends Connection<Device> {
  private static readonly instance = new BleConnection();

  static getInstance() {
    return BleConnection.instance;
  }

  readonly connType = 'BLE';

  private readonly adapter = new BleAdapter((isOn) => this.takeState(isOn));
  /**
   * Keyed by id, so a device that announces itself again replaces its entry instead of appearing
   * twice.
   */
  private readonly availableDevicesMap = new Map<string, Device>();
  /** Told by what devices say of themselves, which they don't while they are connected. */
  private readonly addresses = new Map<string, string>();
  private readonly _connectedDevices = new Map<string, Device>();
  private readonly attempts = new Attempts<Device>();
  /**
   * Keyed by device id and characteristic, joined by an underscore.
   */
  private readonly notifySubs = new Map<string, Subscription>();
  private readonly disconnectSubscription = new Map<string, Subscription>();
  /** Those who look for something at this moment. */
  private seekers = 0;

  /**
   * Throws the adapter's error, with its reason, as long as no radio has been created.
   */
  private get radio() {
    return this.adapter.radio;
  }

  async start() {
    this.adapter.start();
  }

  /**
   * Nobody waits for this search, so its failure is caught here; otherwise it would be an
   * unhandled rejection.
   */
  private takeState(isOn: boolean) {
    this.dispatchStateChange(isOn);
    if (isOn) this.search().catch(logFailure);
    else this.emptyList();
  }

  // --- Finding --------------------------------------------------------------------------------

  private emptyList() {
    this.availableDevicesMap.clear();
    this.showList();
  }

  /**
   * Makes a new array each time, so a reader who keeps an old one doesn't see later finds.
   */
  private showList() {
    this.availableDevices = [...this.availableDevicesMap.values()];
    this.dispatchDeviceChangeNotify();
  }

  /** The search goes on until it is stopped. */
  async startDiscovery(options = Connection.defaultOptions()) {
    // The list is emptied before the wait, so devices from an earlier scan aren't offered while
    // Bluetooth is still starting.
    this.emptyList();
    await this.adapter.awaitReady(options);
    // The two nulls mean no filter by service and no special options. Devices without a name are
    // passed over.
    await this.radio.startDeviceScan(null, null, (error, device) => {
      if (error || !device?.name) return;
      const address = addressIn(device.manufacturerData);
      // Stored only when the announcement carries an address, so a later one without it doesn't
      // erase what is known.
      if (address) this.addresses.set(device.id, address);
      this.availableDevicesMap.set(device.id, device);
      this.showList();
    });
  }

  /** A phone that searches all day is soon empty. */
  override async search(options = Connection.defaultOptions()) {
    await this.seek(async () => {
      await this.startDiscovery(options);
      await timers.sleep(SEARCH_MS);
    });
  }

  /** Who has found a gun doesn't end the search for a printer: the last one does. */
  private async seek<Result>(search: () => Promise<Result>) {
    this.seekers += 1;
    try {
      // The `await` is needed: without it `finally` would run at once and stop the scan while the
      // search still goes on.
      return await search();
    } finally {
      this.seekers -= 1;
      // A failure to stop is logged and doesn't take the place of the search's own result or
      // error.
      if (!this.seekers) await this.stopDiscovery().catch(logFailure);
    }
  }

  async stopDiscovery() {
    if (this.adapter.isBleEnabled) await this.radio.stopDeviceScan();
  }

  findDeviceWithId(id: string, since = Date.now()) {
    return this.find((device) => device.id === id, since);
  }

  /** By the end of its address, since devices may differ in what they say of its beginning. */
  override findDeviceWithMacAddress(mac: string, since = Date.now()) {
    // Of `00:11:22:33:AA:55` this leaves `2:33:aa:55`.
    const end = mac.toLowerCase().slice(7);
    // Zero doesn't count as a match. So a text of seven characters or fewer, whose end is empty,
    // finds nothing, and neither does a device whose address is unknown.
    return this.find((device) => this.deviceMac(device).indexOf(end) > 0, since);
  }

  private async find(isWanted: (device: Device) => boolean, startInterval: number) {
    await this.adapter.awaitReady({ startInterval });
    // Connected devices come first because they may be missing from the list: a scan empties it,
    // and they don't announce themselves. A known device is returned without a scan.
    const known = [...this._connectedDevices.values(), ...this.availableDevices].find(isWanted);
    if (known) return known;

    // Reads the list anew at each call, since `showList` replaces the array.
    const find = () => this.availableDevices.find(isWanted);
    const found = await this.seek(() => searchFor(find, () => this.startDiscovery()));
    if (!found) throw new Error(t('bleDeviceNotFound'));
    return found;
  }

  getMac({ id, manufacturerData }: Device) {
    return addressIn(manufacturerData) ?? this.addresses.get(id);
  }

  deviceMac(device: BluetoothDevice) {
    return this.getMac(device as Device) ?? '';
  }

  // --- Connecting -----------------------------------------------------------------------------

  async connectWithUUID(
    id: string,
    notify = false,
    pair = false,
    options = Connection.defaultOptions(),
  ): Promise<Device> {
    await this.adapter.awaitReady(options);
    try {
      const known = this._connectedDevices.get(id);
      // The map alone isn't enough, as a connection can have ended without its entry being gone
      // yet; the radio is asked as well.
      const isOpen = known && (await this.radio.isDeviceConnected(id));
      const device = isOpen ? known : await this.attempts.share(id, () => this.open(id));
      // Also runs for a connection that was already open, since whoever opened it may not have
      // wanted to listen.
      if (notify) await this.listen(id);
      return device;
    } catch (error) {
      logFailure(error as Error);
      // Half a connection would pass for a whole one at the next try, and keep others away.
      await this.close(id).catch(() => undefined);
      // If tries fail at once, they follow about a second apart until 20 seconds have passed; then
      // the library's error becomes a text for the user.
      if (Date.now() - options.startInterval >= RETRY_FOR_MS) throw transError(error as BleError);
      await timers.sleep(RETRY_MS);
      // Hands on the same `options`: with a new `startInterval` the retries would never end.
      return this.connectWithUUID(id, notify, pair, options);
    }
  }

  private async open(id: string) {
    await this.radio.connectToDevice(id, { timeout: CONNECT_LIMIT_MS });
    // The library can list services and characteristics only after this step. It gets a limit of
    // its own because the timeout above covers the connecting alone.
    const device: Device = await inTime(
      this.radio.discoverAllServicesAndCharacteristicsForDevice(id),
      CONNECT_LIMIT_MS,
      'The device doesn’t tell its services',
    );
    // Removes what an earlier connection left. A remaining key would make `listen` believe that
    // the device is already heard.
    this.unsubscribe(id);
    this.disconnectSubscription.set(
      id,
      this.radio.onDeviceDisconnected(id, (error) => this.drop(id, error)),
    );
    // Entered only now, so a device whose services couldn't be read is never taken for connected.
    this._connectedDevices.set(id, device);
    return device;
  }

  private drop(id: string, error: Error | null) {
    // The first call removes the entry and later ones stop here, so observers hear of one break
    // once.
    if (!this._connectedDevices.delete(id)) return;
    this.unsubscribe(id);
    this.dispatchDisconnect(id, error);
  }

  private unsubscribe(id: string) {
    this.disconnectSubscription.get(id)?.remove();
    this.disconnectSubscription.delete(id);
    for (const [key, subscription] of this.notifySubs) {
      // Keys begin with the device's id. Deleting from a map during its own iteration is allowed.
      if (!key.startsWith(id)) continue;
      subscription.remove();
      this.notifySubs.delete(key);
    }
  }

  private async characteristicsOf(id: string) {
    const services = await this.radio.servicesForDevice(id);
    const found = await Promise.all(
      services.map(({ uuid }) => this.radio.characteristicsForDevice(id, uuid)),
    );
    // Puts the characteristics of the services into one list, in the order of the services.
    return found.flat();
  }

  /** Whoever listens twice hears each code twice. */
  private async listen(id: string) {
    // The `await` happens once, before the loop. From there on checking and storing a key aren't
    // interrupted, so two callers at the same time can't both subscribe.
    for (const { isNotifiable, serviceUUID, uuid } of await this.characteristicsOf(id)) {
      const key = `${id}_${uuid}`;
      if (!isNotifiable || this.notifySubs.has(key)) continue;
      const subscription = this.radio.monitorCharacteristicForDevice(
        id,
        serviceUUID,
        uuid,
        (_error, news) => {
          // Values come as Base64. An error brings no value and is passed over here; a lost
          // connection is told by `drop`.
          if (news?.value) this.dispatchNotifyMessageWithId(id, atob(news.value));
        },
      );
      this.notifySubs.set(key, subscription);
    }
  }

  private async close(id: string) {
    // Doesn't touch `_connectedDevices`: the radio's report of the disconnection leads to `drop`,
    // which does.
    if (await this.radio.isDeviceConnected(id)) await this.radio.cancelDeviceConnection(id);
  }

  async disconnect(device?: BluetoothDevice) {
    if (device && this.adapter.isBleEnabled) await this.close(device.id);
  }

  async connectedDevices() {
    if (!this.adapter.isBleEnabled) return [];
    const known = [...this.availableDevices, ...this._connectedDevices.values()];
    const answers = await Promise.all(known.map(({ id }) => this.radio.isDeviceConnected(id)));
    // `Promise.all` keeps the order, so the answer at a place belongs to the device at that place.
    return known.filter((_device, place) => answers[place]);
  }

  // --- Writing --------------------------------------------------------------------------------

  /** The device confirms each piece, so that none has to wait for a time. */
  async write(
    device: BluetoothDevice,
    data: string,
    _speed?: number,
    onProgress?: (fraction: number) => void,
  ) {
    const { id } = await this.connect(device);
    // The first characteristic that confirms writes is taken, from whichever service it comes.
    const target = (await this.characteristicsOf(id)).find(
      ({ isWritableWithResponse }) => isWritableWithResponse,
    );
    if (!target) throw new Error(t('bluetoothDeviceBroken'));
    const pieces = split(data, PIECE_BYTES);
    try {
      for (const [place, piece] of pieces.entries()) {
        // Waiting here keeps the pieces in order and ends the job at the first that fails.
        await untilTaken(
          this.radio.writeCharacteristicWithResponseForDevice(
            id,
            target.serviceUUID,
            target.uuid,
            piece,
          ),
        );
        // Told after the confirmation: three pieces give 1/3, 2/3 and 1.
        onProgress?.((place + 1) / pieces.length);
      }
    } catch (error) {
      reportWriteFailure('iOS', device, error as Error);
      // The next job needs a new connection: over this one it would fail, too.
      await this.close(id).catch(() => undefined);
      // Other errors go on as they are, such as the one for a device that takes nothing more.
      if (DROPPED.includes((error as BleError).errorCode)) throw new Error(t('bluetoothDropped'));
      throw error;
    }
  }
}
