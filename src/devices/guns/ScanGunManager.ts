import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { AppState } from 'react-native';
import { AppStorage } from '../../core/AppStorage';
import { t } from '../../core/texts/i18n';
import { bluetoothPhone } from '../../platform/bluetoothPhone';
import { timers } from '../../platform/timers';
import { hasAllForBluetooth } from '../../print/bluetooth/bluetoothNeeds';
import {
  type BluetoothDevice,
  type CancelToken,
  Connection,
} from '../../print/bluetooth/Connection';
import {
  queryPeripheralWithMac,
  queryPeripheralWithUUID,
  updatePeripheral,
} from '../../print/bluetooth/knownPeripherals';
import { PrintLog } from '../../print/PrintLog';
import { readableText } from './readableText';

const TAG = 'ScanGunManager';
const STYLE = 'scannerAndroidConnUseBle';
const KNOWN_GUNS = 'storageScanGun';
/** Where there was room for one gun only, and whether it was taken over. */
const FORMER_GUN = 'smartScannerCacheKey';
const TAKEN_OVER = 'sannnerConfifMVK';

const CHECK_MS = 5000;
/** The pieces of a code follow each other closer than this. */
const JOIN_MS = 200;

const load = <Value>(key: string) => AppStorage.load<Value>({ key }).catch(() => undefined);

const logFailure = (error: Error) => PrintLog.error(`${TAG}:`, error);

/** An iPhone's own names for devices have no colons. */
const isMac = (address: string) => address.includes(':');

/** Bluetooth scan guns are known by their names. */
const isScanGun = ({ name }: BluetoothDevice) => /Bar|Scan/.test(name ?? '');

/** The Bluetooth scan guns of this device: found, connected, and connected again by themselves. */
export class ScanGunManager {
  readonly connectedGun = observable.map<string, BluetoothDevice>({}, { deep: false });
  allScanGun: BluetoothDevice[] = [];
  /** The addresses of guns that were used before, the newest first. */
  matchedGun: string[] = [];
  /** Android offers Low Energy and the classic way. */
  androidUseBle = true;
  /** Gets what a gun has read. */
  onCode: (code: string) => void = () => undefined;

  private chosen?: Promise<Connection>;
  private readonly restored = this.restoreGun().catch(logFailure);
  /** What connected guns are remembered by. */
  private readonly addresses = new Map<string, string>();
  private readonly reading = new Map<string, { text: string; stop: () => void }>();
  private isListening = false;
  /** Remembered guns that are being connected. */
  private readonly awaited = new Set<string>();
  private stopCheck?: () => void;
  private stopWatch?: () => void;

  constructor() {
    makeObservable(this, {
      allScanGun: observableRef,
      matchedGun: observableRef,
      androidUseBle: observable,
      sections: computed,
      setAndroidConnMode: action,
    });
    AppState.addEventListener('change', () => this.checkScanGunState());
  }

  /** For the list: what is connected, and what could be. */
  get sections() {
    const connected = [...this.connectedGun.values()];
    const others = this.allScanGun.filter(({ id }) => !this.connectedGun.has(id));
    return [
      ...(connected.length
        ? [{ title: t('deviceConnected'), connected: true, data: connected }]
        : []),
      { title: t('availableDevices'), connected: false, data: others },
    ];
  }

  // --- The way to them ------------------------------------------------------------------------

  private get connection() {
    this.chosen ??= this.setupConnection();
    return this.chosen;
  }

  private async setupConnection() {
    const connection = await this.chooseConnection();
    connection.addStateChangeObs(({ enabled }) => {
      if (enabled) this.checkGun();
      else this.drop([...this.connectedGun.keys()]);
    });
    connection.addDeviceListChangeOb((devices) =>
      runInAction(() => {
        this.allScanGun = devices.filter(isScanGun);
      }),
    );
    connection.addDisconnectObs((id) => {
      if (!this.connectedGun.has(id)) return;
      this.drop([id]);
      this.checkGun();
    });
    connection.addNotifyWithIdObs((id, text) => this.join(id, text));
    return connection;
  }

  private drop(ids: string[]) {
    runInAction(() => {
      for (const id of ids) this.connectedGun.delete(id);
    });
  }

  /** Only what is used gets loaded. */
  private async chooseConnection(): Promise<Connection> {
    if (!bluetoothPhone.bleModule) {
      const { BleConnection } = await import('../../print/bluetooth/BleConnection');
      return BleConnection.getInstance();
    }
    const useBle = (await load<boolean>(STYLE)) ?? true;
    runInAction(() => {
      this.androidUseBle = useBle;
    });
    if (useBle) {
      const { BleManagerConnection } = await import('../../print/bluetooth/BleManagerConnection');
      return BleManagerConnection.getInstance();
    }
    const { SppConnection } = await import('../../print/bluetooth/SppConnection');
    return SppConnection.getInstance();
  }

  /** Holds from the next start. Guns have another address there. */
  async setAndroidConnMode(androidUseBle: boolean) {
    this.androidUseBle = androidUseBle;
    await AppStorage.save({ key: STYLE, data: androidUseBle });
    await AppStorage.save({ key: KNOWN_GUNS, data: [] });
  }

  // --- Finding and connecting -----------------------------------------------------------------

  /** Lists the guns around, until the search is over. */
  async search(cancelToken?: CancelToken) {
    const connection = await this.connection;
    await connection.search({ ...Connection.defaultOptions(), cancelToken });
  }

  async connect(gun: BluetoothDevice) {
    const connection = await this.connection;
    // A phone that searches hardly has time to connect.
    await connection.stopDiscovery();
    await connection.connect(gun, true, false);
    // It reads all the same if it can't be remembered.
    await this.storeGun(gun).catch(logFailure);
  }

  /** The gun is forgotten first: a remembered one would be connected again. */
  async disConnect(gun: BluetoothDevice) {
    await this.removeGun(gun);
    await (await this.connection).disconnect(gun);
  }

  /** iPhones may keep the address to themselves; then their own name for the gun serves. */
  private async addressOf(gun: BluetoothDevice) {
    const { id } = gun;
    const mac = this.addresses.get(id) || (await this.connection).deviceMac(gun);
    return mac || (await queryPeripheralWithUUID(id).catch(() => undefined))?.mac || id;
  }

  private async storeGun(gun: BluetoothDevice, known?: string) {
    runInAction(() => this.connectedGun.set(gun.id, gun));
    this.checkScanGunState();
    const address = known ?? (await this.addressOf(gun));
    this.addresses.set(gun.id, address);
    await this.restored;
    if (!this.matchedGun.includes(address)) await this.remember([address, ...this.matchedGun]);
    if (!isMac(address)) return;
    try {
      await updatePeripheral(address, gun.id, gun.name ?? '');
      PrintLog.log(TAG, `扫码枪-UUID-缓存成功-${gun.name} ${address} ${gun.id}`);
    } catch (error) {
      PrintLog.error('扫码枪-UUID-缓存失败-', error as Error);
    }
  }

  private async removeGun(gun: BluetoothDevice) {
    this.drop([gun.id]);
    const address = await this.addressOf(gun);
    await this.restored;
    await this.remember(this.matchedGun.filter((known) => known !== address));
  }

  private async remember(guns: string[]) {
    runInAction(() => {
      this.matchedGun = guns;
    });
    await AppStorage.save({ key: KNOWN_GUNS, data: guns });
  }

  private async restoreGun() {
    let guns = await load<string[]>(KNOWN_GUNS);
    if (((await load<number>(TAKEN_OVER)) ?? 0) < 1) {
      const former = await load<{ mac?: string }>(FORMER_GUN);
      if (former?.mac) guns = [former.mac];
      await AppStorage.save({ key: KNOWN_GUNS, data: guns ?? [] });
      await AppStorage.save({ key: TAKEN_OVER, data: 1 });
    }
    runInAction(() => {
      this.matchedGun = guns ?? [];
    });
  }

  // --- Staying connected ----------------------------------------------------------------------

  /** Somebody waits for codes from now on, or nobody any more. */
  listen(isListening: boolean) {
    this.isListening = isListening;
    if (isListening) this.checkGun();
    else this.stopCheck?.();
  }

  /** Connects the guns that were used before and are there again. */
  private async checkGun() {
    await this.restored;
    if (!this.isListening || !this.matchedGun.length) return;
    this.stopCheck?.();
    this.stopCheck = timers.start(CHECK_MS, () => this.checkGun());
    await this.connectKnownGuns().catch(logFailure);
  }

  private async connectKnownGuns() {
    const connected = [...this.connectedGun.keys()].map((id) => this.addresses.get(id));
    const missing = this.matchedGun.filter((address) => !connected.includes(address));
    if (!missing.length) return;
    // Who sells isn't asked for permissions, nor to switch anything on.
    if (bluetoothPhone.bleModule && !(await hasAllForBluetooth())) return;
    await Promise.all(missing.map((address) => this.awaitGun(address)));
  }

  /** One that stays away for long doesn't keep the others waiting. */
  private async awaitGun(address: string) {
    if (this.awaited.has(address)) return;
    this.awaited.add(address);
    await this.reconnect(address).catch(logFailure);
    this.awaited.delete(address);
  }

  private async reconnect(address: string) {
    const connection = await this.connection;
    const gun = await connection.connectWithUUID(await this.idOf(address), true, false);
    if (this.matchedGun.includes(address)) await this.storeGun(gun, address);
    // It was forgotten meanwhile.
    else await connection.disconnect(gun);
  }

  private async idOf(address: string) {
    if (!isMac(address)) return address;
    const known = await queryPeripheralWithMac(address).catch(() => undefined);
    return known?.uuid ?? (await (await this.connection).findDeviceWithMacAddress(address)).id;
  }

  /** Not every connection tells that a gun is gone: it is asked as long as there are some. */
  private checkScanGunState() {
    if (AppState.currentState === 'background') {
      this.stopWatch?.();
      this.stopWatch = undefined;
      return;
    }
    if (this.stopWatch || !this.connectedGun.size) return;
    this.stopWatch = timers.start(CHECK_MS, async () => {
      await this.dropLostGuns().catch(logFailure);
      this.stopWatch = undefined;
      this.checkScanGunState();
    });
  }

  /** A gun that connected since the question isn't in the answer. */
  private async dropLostGuns() {
    const asked = [...this.connectedGun.keys()];
    const there = await (await this.connection).connectedDevices();
    const lost = asked.filter((id) => !there.some((device) => device.id === id));
    if (!lost.length) return;
    this.drop(lost);
    this.checkGun();
  }

  // --- What they read -------------------------------------------------------------------------

  /** A code comes in pieces, and several guns may read at the same moment. */
  private join(id: string, piece: string) {
    const gun = this.connectedGun.get(id);
    if (!gun) return;
    const before = this.reading.get(id);
    before?.stop();
    const text = `${before?.text ?? ''}${piece}`;
    const stop = timers.start(JOIN_MS, () => {
      this.reading.delete(id);
      const code = readableText(text).trim();
      if (!code) return;
      // Payers' codes are worth money: nobody needs a whole one in the log.
      PrintLog.log(TAG, `${gun.name}: ${code.length}, ${code.slice(-4)}`);
      this.onCode(code);
    });
    this.reading.set(id, { text, stop });
  }
}
