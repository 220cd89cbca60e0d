import { makeAutoObservable } from 'mobx';
import { BillType } from '../bill/BillType';
import { Toast } from '../components/popup/Toast';
import { LocalEventKeys, LocalSettings } from '../core/parameters/LocalSettings';
import { saveParameter } from '../core/parameters/saveParameter';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { LocalRequireSettingSvc, SettingKeys } from '../settings/LocalRequireSettingSvc';
import { OldPrintTemplateManager } from './OldPrintTemplateManager';
import { Print3TemplateManager } from './Print3TemplateManager';
import { isByServer, type LoadedData, PrintDataLoader } from './PrintDataLoader';
import type { PrintJob } from './PrintJob';
import { PrintLog } from './PrintLog';
import { type BluetoothDevice, printerConnection } from './printerConnection';
import { sendXML2PC } from './sendXML2PC';
import { writePapers } from './writePapers';

/** What another device asks this one to print. */
export interface DispatchedTask {
  content: { contentType: string; content: string };
}

/** Prints one job after the other, on whatever the user or the shop has set up. */
export class PrintManager {
  private static instance?: PrintManager;

  static shared() {
    PrintManager.instance ??= new PrintManager();
    return PrintManager.instance;
  }

  readonly printTemplateManager = new OldPrintTemplateManager();
  readonly print3TemplateManager = new Print3TemplateManager();
  readonly loader = new PrintDataLoader();
  readonly connection = printerConnection;
  currUseDevice?: BluetoothDevice = undefined;
  isPrinting = false;

  private last: Promise<unknown> = Promise.resolve();

  constructor() {
    makeAutoObservable<PrintManager, 'last'>(this, {
      printTemplateManager: false,
      print3TemplateManager: false,
      loader: false,
      connection: false,
      last: false,
    });
  }

  // --- Which way to print ---------------------------------------------------------------------

  /** This device's own choice, which held before the user had one. */
  get localPrintUseV3(): boolean | undefined {
    const { settings } = LocalRequireSettingSvc.shared();
    const choice = settings.get(SettingKeys.LOCAL_PRINT_M_SETTING);
    return typeof choice === 'boolean' ? choice : undefined;
  }

  /** Printing follows templates: as the user chose, else this device, else the unit. */
  get isPrintV3(): boolean {
    const { userParams, businessParams } = stores.commonStore;
    const own = userParams.print_userPrintMode?.trim();
    if (own && Number.isFinite(Number(own))) return own === '1';
    return this.localPrintUseV3 ?? Number.parseInt(businessParams.print_printMode ?? '0', 10) > 1;
  }

  async setIsPrinterV3(flag: boolean) {
    await saveParameter('print_userPrintMode', flag);
  }

  private get tagSettings() {
    return this.printTemplateManager.printSettingStores.get(BillType.TAG);
  }

  private followsTagSettings(parameter?: string) {
    return !this.isPrintV3 || parameter === '-1';
  }

  /** The label template says whether there are as many labels as pieces in stock. */
  get templateCountsLabels(): boolean {
    return this.followsTagSettings(
      stores.commonStore.systemParam.rofa_barcode_print_count_by_stock_num,
    );
  }

  /** As many labels as there are pieces in stock. */
  get tagPrintByStockNum(): boolean {
    if (!this.templateCountsLabels) {
      return stores.commonStore.systemParam.rofa_barcode_print_count_by_stock_num === '1';
    }
    return Boolean(this.tagSettings?.setting.get('printCountByStockNum'));
  }

  /** Goods without a barcode get no label. */
  get tagPrintNeedBarCode(): boolean {
    const choice = stores.commonStore.systemParam.rofa_barcode_print_not_blank;
    if (!this.followsTagSettings(choice)) return choice === '1';
    return Boolean(this.tagSettings?.hasBarcode);
  }

  /** Whether bills of this kind are printed as soon as they are saved. */
  async autoPrint(_billType: BillType): Promise<boolean> {
    return this.isPrintV3 && this.print3TemplateManager.autoPrintBill();
  }

  // --- The printer in use ---------------------------------------------------------------------

  async selectDevice(device: BluetoothDevice) {
    this.currUseDevice = device;
  }

  connect(device: BluetoothDevice) {
    return this.connection.connect(device);
  }

  /** A paper that is coming out gets its end first. */
  disconnect(device: BluetoothDevice) {
    return this.inTurn(() => this.connection.disconnect(device));
  }

  // --- Printing -------------------------------------------------------------------------------

  setPrintingState(flag: boolean) {
    this.isPrinting = flag;
  }

  /** Papers come out whole and in the order in which they were asked for. */
  inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const turn = this.last.then(async () => {
      this.setPrintingState(true);
      try {
        return await work();
      } finally {
        this.setPrintingState(false);
      }
    });
    this.last = turn.catch(() => undefined);
    return turn;
  }

  /**
   * Prints a job that says where: on the printer of its template, or with what the older modes know.
   * The message of a failure is fit to be shown.
   */
  print(job: PrintJob): Promise<void> {
    return this.inTurn(() => this.printNow(job));
  }

  /** Whoever draws a paper counts it as printed: that waits until there is a printer for it. */
  private async printNow(job: PrintJob) {
    // Who draws papers for a cloud printer has sent them there, too.
    if (isByServer(job)) await this.loader.loadData(job);
    else if (job.pcConfig) await sendXML2PC(() => this.load<string>(job), job.pcConfig);
    else await this.printByBluetooth(job);
    this.loader.notePrinted(job);
  }

  private async load<Data extends LoadedData>(job: PrintJob) {
    const data = await this.loader.loadData(job);
    if (!data?.[0]) throw new Error(t('nothingToPrint'));
    return data as Data;
  }

  /** Here a job meets the connection. */
  private async printByBluetooth(job: PrintJob) {
    const { connection, loader, printTemplateManager } = this;
    const id = job.template ? job.mac || job.template.printerMac : printTemplateManager.deviceID;
    if (!id) throw new Error(t('noPrinterSetUp'));
    const device = await connection.findDeviceWithId(id);
    if (!device) throw new Error(t('printerNotFound'));
    try {
      await connection.connect(device);
      const [commands, papers] = await this.load<Exclude<LoadedData, string>>(job);
      await writePapers(connection, device, papers ?? { commands: [commands], pauseSeconds: 0 }, {
        speed: loader.printSpeed(job),
        isAsked:
          LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.PRINT_CHECK_PACK) === '1' &&
          loader.canCheckDone(job.printerType?.id ?? job.template?.printerTypeId),
      });
    } finally {
      // The other phones wait for it; whether the paper came is another question.
      if (printTemplateManager.isOTM) {
        await connection
          .disconnect(device)
          .catch((error) => PrintLog.error('打印-断开失败:', error));
      }
    }
  }

  /** Prints a task on the printer in use. It always resolves: nobody here waits for the paper. */
  printDispatchTask({ content: { contentType, content } }: DispatchedTask): Promise<void> {
    const work = async () => {
      if (!this.currUseDevice) throw new Error(t('noPrinterSetUp'));
      const [data] =
        contentType === 'barcode'
          ? [await this.loader.encode(content)]
          : await this.loader.billParser.parseXml(content);
      const device = await this.connection.connect(this.currUseDevice);
      await this.connection.write(device, data);
    };
    return this.inTurn(work).catch((error) => {
      PrintLog.error('打印-任务失败:', error);
      Toast.fail(error.message);
    });
  }
}
