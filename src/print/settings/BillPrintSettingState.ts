import { makeAutoObservable, runInAction } from 'mobx';
import { BillType } from '../../bill/BillType';
import { stores } from '../../core/stores';
import { PrintManager } from '../PrintManager';
import type { PrintSettingStore } from '../PrintSettingStore';

/** Columns that stand above or below the goods, or fit into a table of sizes. */
const WITH_SIZE_HEAD = ['balance', 'score', 'discount', 'serialNumber', 'price'];

const SUPPRESS = 'detSuppressRepeatSpu';

/** The settings of one kind of bill while they are edited. */
export class BillPrintSettingState {
  readonly settings: PrintSettingStore;
  /** "1" one table for each style, "2" for each group of sizes, "0" none. */
  printSizeHead = stores.commonStore.salesPrintSizehead;
  private saved = '';

  constructor(readonly billType: BillType) {
    const { printSettingStores } = PrintManager.shared().printTemplateManager;
    this.settings = printSettingStores.get(billType) as PrintSettingStore;
    this.settings.setupBillPrintConfig();
    makeAutoObservable(this, { settings: false, billType: false });
  }

  get canHaveSizeHead() {
    return this.billType === BillType.SALE || this.billType === BillType.ORDER;
  }

  get hasSizeHead() {
    return this.canHaveSizeHead && this.printSizeHead !== '0';
  }

  get columns() {
    return [...this.settings.billShowConfig.values()].filter(({ show }) => show);
  }

  isColumnFixed(name = '') {
    return this.hasSizeHead && !WITH_SIZE_HEAD.includes(name);
  }

  private get content() {
    const { settings, printSizeHead } = this;
    return JSON.stringify([
      printSizeHead,
      [...settings.setting],
      this.columns.map(({ enable, weight }) => [enable, weight]),
      settings.enableSeparateLinePrint,
      settings.ticketPaperInterval,
      settings.numberOfPageNotPrintBarcode,
    ]);
  }

  get hasChanges() {
    return this.settings.isLoaded && this.content !== this.saved;
  }

  async load() {
    await this.settings.fetchSetting();
    runInAction(() => {
      this.saved = this.content;
    });
  }

  get suppressesRepetition() {
    const value = this.settings.setting.get(SUPPRESS);
    return value === true || value === 1;
  }

  /** A style can't stand once for all of its lines and on each of them. */
  setSuppressing(flag: boolean) {
    this.settings.setting.set(SUPPRESS, flag);
    if (flag) this.settings.enableSeparateLinePrint = false;
  }

  setSeparateLines(flag: boolean) {
    this.settings.enableSeparateLinePrint = flag;
    if (flag) this.settings.setting.set(SUPPRESS, false);
  }

  setSizeHead(mode: string) {
    this.printSizeHead = mode;
    if (mode !== '0') this.settings.setting.set(SUPPRESS, false);
  }

  async save() {
    const { content } = this;
    const showsMore = await this.settings.saveSetting();
    if (this.canHaveSizeHead) await this.settings.savePrintSizeHead(this.printSizeHead);
    runInAction(() => {
      this.saved = showsMore ? this.content : content;
    });
  }
}
