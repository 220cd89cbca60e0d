import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { BillType } from '../bill/BillType';
import { AppStorage } from '../core/AppStorage';
import { captureSession } from '../core/loading/captureSession';
import { loadInBackground } from '../core/loading/loadAgain';
import { StorageKeys } from '../core/StorageKeys';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { type CloudPrinter, PrintApi, type PrinterType } from './PrintApi';
import { PrintMode } from './PrintMode';
import { PrintSettingStore } from './PrintSettingStore';

/** Where a shop's printer program listens. */
export interface PcConfig {
  ip: string;
  port: string;
}

const STORAGE_P_MODE = 'storagePMode';
const CHANNEL = 1;
const CLOUD_CONNECTION = 3;
const ALL_TYPES = 2;

const BILL_TYPES: BillType[] = [
  BillType.SALE,
  BillType.PURCHASE,
  BillType.PAY,
  BillType.RECEIPT,
  BillType.TRANSFERS,
  BillType.ORDER,
  BillType.PURCHASE_ORDER,
  BillType.TAG,
  BillType.RECHARGE,
];

const load = <Value>(key: string): Promise<Value | undefined> =>
  AppStorage.load<Value>({ key }).catch(() => undefined);

const deviceNo = () => stores.userStore.user?.deviceNo;

/** The shop, once it is known what it allows; before that nothing may be judged by it. */
function shopWithParameters() {
  const { systemParam, unitId, shopId } = stores.commonStore;
  const isLoaded = systemParam.support_multi_mode_simultaneous_print !== undefined;
  return isLoaded ? `${unitId},${shopId}` : undefined;
}

const allowsSeveralModes = () =>
  stores.commonStore.systemParam.support_multi_mode_simultaneous_print === '1';

/** How this device prints where the shop's printers have no templates. */
export class OldPrintTemplateManager {
  printMode: PrintMode = PrintMode.LOCAL;
  readonly printSettingStores = new Map(
    BILL_TYPES.map((billType) => [billType, new PrintSettingStore(billType)]),
  );
  deviceID?: string = undefined;
  deviceName?: string = undefined;
  printerType?: PrinterType = undefined;
  pcPrintConfig: PcConfig = { ip: '127.0.0.1', port: '22232' };
  cloudPrintConfig?: CloudPrinter = undefined;
  /** One printer for many phones: none of them holds on to it. */
  isOTM = false;
  /** With two printers at work, the user is asked each time which one prints. */
  printAlertChoosePrintModel = false;
  /** Until then nobody knows which way this device prints. */
  restored: Promise<unknown>;

  constructor() {
    makeAutoObservable(this, {
      restored: false,
      printSettingStores: false,
      printerType: observableRef,
      pcPrintConfig: observableRef,
      cloudPrintConfig: observableRef,
    });
    this.restored = this.restoreConfig();
    reaction(shopWithParameters, () => {
      this.cloudPrintConfig = undefined;
      this.restored = Promise.all([this.restored, this.restorePrintMode()]);
    });
  }

  get printModeName() {
    const names = {
      [PrintMode.LOCAL]: t('blePrint'),
      [PrintMode.CLOUD]: t('cloudPrint'),
      [PrintMode.LOCAL_AND_CLOUD]: t('bleAndCloudPrint'),
      [PrintMode.PC]: t('pcPrint'),
    };
    return names[this.printMode] ?? '';
  }

  async restoreConfig() {
    const [isOTM, deviceID, deviceName, printerType, pcPrintConfig, choose] = await Promise.all([
      load<boolean>(StorageKeys.PRINT_STORAGE_IS_ONE_TO_MANY),
      load<string>(StorageKeys.PRINT_STORAGE_DEVICE_ID),
      load<string>(StorageKeys.PRINT_STORAGE_DEVICE_NAME),
      load<PrinterType>(StorageKeys.PRINT_STORAGE_PRINTER_TYPE),
      load<PcConfig>(StorageKeys.PRINT_STORAGE_PC_CONFIG),
      load<string>(StorageKeys.PRINT_ALERT_CHOOSE_MODEL),
      this.restorePrintMode(),
    ]);
    runInAction(() => {
      this.isOTM = isOTM ?? this.isOTM;
      this.deviceID = deviceID ?? this.deviceID;
      this.deviceName = deviceName ?? this.deviceName;
      this.printerType = printerType ?? this.printerType;
      this.pcPrintConfig = pcPrintConfig ?? this.pcPrintConfig;
      this.printAlertChoosePrintModel = choose === '1';
    });
  }

  /** The stored mode, as far as the shop allows it. */
  private async restorePrintMode() {
    if (!shopWithParameters()) return;
    const isSameSession = captureSession();
    const mode = await load<PrintMode>(STORAGE_P_MODE);
    if (mode === undefined || !isSameSession()) return;
    const isForbidden =
      (mode === PrintMode.PC && !stores.commonStore.enablePCPrint) ||
      (mode === PrintMode.LOCAL_AND_CLOUD && !allowsSeveralModes());
    await this.setPrintMode(isForbidden ? PrintMode.LOCAL : mode);
  }

  /** Without several modes at once the places of the choice are Bluetooth, cloud and PC. */
  async setPrintMode(place: PrintMode) {
    const isThird = place === PrintMode.LOCAL_AND_CLOUD && !allowsSeveralModes();
    const mode = isThird ? PrintMode.PC : place;
    this.printMode = mode;
    await AppStorage.save({ key: STORAGE_P_MODE, data: mode });
    if (mode === PrintMode.CLOUD || mode === PrintMode.LOCAL_AND_CLOUD) {
      loadInBackground(() => this.loadCloudPrinterConfig());
    }
  }

  async syncGetPrintMode(): Promise<PrintMode> {
    return (await load<PrintMode>(STORAGE_P_MODE)) ?? PrintMode.LOCAL;
  }

  async syncGetDeviceId() {
    const id = this.deviceID || (await load<string>(StorageKeys.PRINT_STORAGE_DEVICE_ID));
    runInAction(() => {
      this.deviceID = id;
    });
    return id;
  }

  async syncGetPrinterType() {
    const type =
      this.printerType ?? (await load<PrinterType>(StorageKeys.PRINT_STORAGE_PRINTER_TYPE));
    runInAction(() => {
      this.printerType = type;
    });
    return type;
  }

  async syncGetCloudConfig() {
    if (!this.cloudPrintConfig) await this.loadCloudPrinterConfig();
    return this.cloudPrintConfig;
  }

  syncGetPcConfig() {
    return load<PcConfig>(StorageKeys.PRINT_STORAGE_PC_CONFIG);
  }

  setOTM(flag: boolean) {
    this.isOTM = flag;
    return AppStorage.save({ key: StorageKeys.PRINT_STORAGE_IS_ONE_TO_MANY, data: flag });
  }

  setPrintAlertChoosePrintModel(flag: boolean) {
    this.printAlertChoosePrintModel = flag;
    AppStorage.save({ key: StorageKeys.PRINT_ALERT_CHOOSE_MODEL, data: flag ? '1' : '0' });
  }

  async setPrinter({ id, name }: { id: string; name?: string | null }) {
    this.deviceID = id;
    this.deviceName = name ?? '';
    await AppStorage.save({ key: StorageKeys.PRINT_STORAGE_DEVICE_ID, data: id });
    await AppStorage.save({ key: StorageKeys.PRINT_STORAGE_DEVICE_NAME, data: name ?? '' });
  }

  setPrinterType(type: PrinterType) {
    this.printerType = type;
    return AppStorage.save({ key: StorageKeys.PRINT_STORAGE_PRINTER_TYPE, data: type });
  }

  updatePCPrinterConfig(config: PcConfig) {
    this.pcPrintConfig = config;
    return AppStorage.save({ key: StorageKeys.PRINT_STORAGE_PC_CONFIG, data: config });
  }

  /** The cloud printer that belongs to this user's device. */
  async loadCloudPrinterConfig() {
    const isSameSession = captureSession();
    const { data } = await PrintApi.fetchCloudPrinterNo({
      printChannelId: CHANNEL,
      clientDeviceNo: deviceNo(),
    });
    if (!isSameSession()) return;
    runInAction(() => {
      this.cloudPrintConfig = data;
    });
  }

  /** Binds a cloud printer to this device and has it print a test page. */
  async updateCloudPrinterConfig(
    code: string,
    checkCode: string,
    printerType: Pick<PrinterType, 'id'>,
  ) {
    const owner = { clientDeviceNo: deviceNo() ?? null, printChannelId: CHANNEL };
    await PrintApi.saveCloudPrinterNo({
      jsonParam: {
        ...owner,
        connectTypeId: CLOUD_CONNECTION,
        printerTypeId: printerType.id,
        code,
        checkCode,
      },
    });
    try {
      await PrintApi.cloudPrintTest({ jsonParam: owner });
    } finally {
      // Bound it is, whatever became of the page.
      loadInBackground(() => this.loadCloudPrinterConfig());
    }
  }

  async loadPrinterTypes(): Promise<PrinterType[]> {
    const { data } = await PrintApi.fetchPrinterTypes({ jsonParam: { type: ALL_TYPES } });
    return data?.rows ?? [];
  }

  /** Whether there is newer firmware for a printer. */
  async firmwareCheckUpgrade(printerMac: string, printerType?: number | string) {
    const { data } = await PrintApi.firmwareCheckUpgrade({
      jsonParam: { printerMac, printerType },
    });
    return data;
  }
}
