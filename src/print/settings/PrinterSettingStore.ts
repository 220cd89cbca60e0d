import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { BluetoothDevice } from '../bluetooth/Connection';
import { queryPeripheralWithUUID } from '../bluetooth/knownPeripherals';
import { FirmwareUpgradeSvc } from '../FirmwareUpgradeSvc';
import type { OldPrintTemplateManager } from '../OldPrintTemplateManager';
import type { PrinterType } from '../PrintApi';
import { PrintManager } from '../PrintManager';
import { checkPrinter } from './checkPrinter';

type Firmware = Awaited<ReturnType<OldPrintTemplateManager['firmwareCheckUpgrade']>>;

const manager = () => PrintManager.shared();
const settings = () => manager().printTemplateManager;

/** The Bluetooth printer of this device, and what the maker says of it. */
export class PrinterSettingStore {
  /** The type that the paired printer has; nothing before its maker was asked. */
  typeOfDevice?: string = undefined;
  firmware?: Firmware = undefined;

  constructor() {
    makeAutoObservable(this, { firmware: observableRef });
  }

  /** Papers may come out wrong: the printer is of another type than the chosen one. */
  get mayNotMatch() {
    const { printerType, deviceID } = settings();
    const isKnown = this.typeOfDevice !== undefined;
    return (
      Boolean(deviceID && printerType && isKnown) && String(printerType?.id) !== this.typeOfDevice
    );
  }

  async checkFirmware() {
    this.firmware = undefined;
    const { deviceID, printerType } = settings();
    // Another type's firmware would spoil the printer.
    if (!deviceID || this.mayNotMatch) return;
    // Its maker knows the printer by its address, an iPhone by another name.
    const mac = (await queryPeripheralWithUUID(deviceID))?.mac ?? deviceID;
    const firmware = await settings().firmwareCheckUpgrade(mac, printerType?.id);
    const isSame =
      deviceID === settings().deviceID && printerType?.id === settings().printerType?.id;
    runInAction(() => {
      if (isSame) this.firmware = firmware;
    });
  }

  async choosePrinter(device: BluetoothDevice) {
    const { printerType } = await checkPrinter(device);
    await settings().setPrinter(device);
    runInAction(() => {
      this.typeOfDevice = printerType ? String(printerType) : undefined;
      this.firmware = undefined;
    });
    // The printer is stored: it may be connected and described while the user goes on.
    this.holdConnection(device).catch(() => undefined);
    this.describe(this.typeOfDevice).catch(() => undefined);
  }

  private holdConnection(device: BluetoothDevice) {
    return settings().isOTM ? manager().disconnect(device) : manager().connect(device);
  }

  /** Firmware goes by the type. */
  private async describe(type?: string) {
    await this.takeType(type);
    await this.checkFirmware();
  }

  private async takeType(id?: string) {
    if (!id) return;
    const types = await settings().loadPrinterTypes();
    const type = types.find((known) => String(known.id) === id);
    if (type && id === this.typeOfDevice) await settings().setPrinterType(type);
  }

  async chooseType(type: PrinterType) {
    await settings().setPrinterType(type);
    this.checkFirmware().catch(() => undefined);
  }

  /** One printer for many phones is let go after each paper. */
  async setOTM(flag: boolean) {
    await settings().setOTM(flag);
    const { deviceID } = settings();
    if (!deviceID) return;
    const device = await manager().connection.findDeviceWithId(deviceID);
    if (device) await this.holdConnection(device);
  }

  async upgradeFirmware(onProgress: (fraction: number) => void) {
    const { name = '', upgradeUrl = '' } = this.firmware ?? {};
    const data = await FirmwareUpgradeSvc.downloadFirmware({ name, upgradeUrl });
    const { connection } = manager();
    // A paper in the midst of it would spoil the printer.
    await manager().inTurn(async () => {
      const device = await connection.findDeviceWithId(String(settings().deviceID));
      await connection.write(device, data, undefined, onProgress);
    });
    // The printer has it, whether or not its maker can be asked now.
    await this.checkFirmware().catch(() => undefined);
  }
}
