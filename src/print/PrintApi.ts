import { newHashKey } from '../core/saving/newHashKey';
import { operation, type Rows } from '../net/operation';
import { type PrintTemplate, type StoredTemplate, storedTemplate } from './PrintTemplate';
import type { PrinterRow } from './printerSetup';
import type { PrintSettings } from './printSettings';
import type { TagTemplate } from './TagTemplate';

/** What the print server has drawn. */
export interface PrintData {
  content?: string | string[];
  val?: string;
  /** The bill counts as printed once the server hears that the paper has come out. */
  waitsForPrinter?: number;
}

export interface PrinterType {
  id: number;
  name: string;
  type?: number;
  connectType?: number;
}

/** What the maker says of a printer. */
interface KnownPrinter {
  printerType?: number | string;
  btPassword?: string;
  /** What it is for, if he says so: codes of scenes, joined by ",". */
  configScenes?: string;
}

/** The cloud printer that belongs to a device. */
export interface CloudPrinter {
  id?: number;
  clientDeviceNo?: string;
  connectTypeId?: number;
  printerTypeId?: number;
  printChannelId?: number;
  code?: string;
  checkCode?: string;
}

/** Not every server tells the id of a new one. */
export interface SavedTemplate {
  id?: number;
  ver?: number;
}

/** One of the methods that draw bills. */
const drawing = (name: string) => operation<PrintData>(`vx-printer-${name}`);

const printersOfShop = operation<Rows<StoredTemplate>>('vx-printer-fetchPrintPrinter');
const savePrinter = operation<SavedTemplate | null>('vx-printer-savePrintPrinter');
const printSetting = operation<PrintSettings>('vx-printer-getPrintSetting');
const savePrintSetting = operation('vx-printer-savePrintSetting');
const tagTemplate = operation<TagTemplate | undefined>('vx-printer-getTagTemplate');
const saveTagTemplate = operation<SavedTemplate | null>('vx-printer-saveTagTemplate');

/** The print server's operations. */
export const PrintApi = {
  // --- Papers: each takes a form and answers what to print -----------------------------------

  printTest: drawing('printTest'),
  printBoxSalesBill: drawing('printBoxSalesBill'),
  printBoxSalesOrder: drawing('printBoxSalesOrder'),
  saleBillPrint: drawing('saleBillPrint'),
  payBillPrint: drawing('payBillPrint'),
  transfersPrint: drawing('transfersPrint'),
  chainTransfersPrint: drawing('chainTransfersPrint'),
  purchaseBillPrint: drawing('purchaseBillPrint'),
  purchaseOrderPrint: drawing('purchaseOrderPrint'),
  saleOrderPrint: drawing('saleOrderPrint'),
  summaryPrint: drawing('summaryPrint'),
  rechargeBillPrint: drawing('rechargeBillPrint'),
  statementPrintWithDetails: drawing('statementPrintWithDetails'),
  statementPrintWithBatch: drawing('statementPrintWithBatch'),
  printTimesCardBill: drawing('printTimesCardBill'),
  tagPrint: drawing('tagPrint'),
  getTemplateInstruction: drawing('getTemplateInstruction'),
  salesBillPrintPreview: drawing('salesBillPrintPreview'),

  // --- Templates: which printer prints what ---------------------------------------------------

  async fetchTemplates(shopId: number): Promise<StoredTemplate[]> {
    const { data } = await printersOfShop({ clientDeviceNo: shopId });
    return data?.rows ?? [];
  },

  /** Gives the template's id. */
  async saveTemplate(template: PrintTemplate, hashKey = newHashKey()) {
    const { data } = await savePrinter({ hashKey, jsonParam: storedTemplate(template) });
    return data?.id ?? template.id;
  },

  /** `{ jsonParam: { id } }` */
  deleteTemplate: operation('vx-printer-deletePrintPrinter'),
  /** `{ jsonParam: { id, userId, hide } }`: whether the template is switched off for the user. */
  hideTemplate: operation('vx-printer-hidePrintPrinter'),

  // --- Printers -------------------------------------------------------------------------------

  /** The printers that are bound to this device, set up or not. */
  fetchPrinters: operation<Rows<PrinterRow>>('vx-printV2-printers'),
  /** Empty for a printer that the maker doesn't know. */
  identifyPrinter: operation<KnownPrinter | null>('vx-printer-checkPrinterV2'),
  /** `{ jsonParam: { type } }`, of which 2 means all. */
  fetchPrinterTypes: operation<Rows<PrinterType>>('vx-printer-fetchPrinterTypes'),
  firmwareCheckUpgrade: operation<{
    upgradeFlag?: number;
    firmwareVer?: string;
    name?: string;
    upgradeUrl?: string;
  }>('vx-printer-firmwareCheckUpgrade'),
  fetchCloudPrinterNo: operation<CloudPrinter>('vx-printer-fetchCloudPrinterNo'),
  saveCloudPrinterNo: operation('vx-printer-saveCloudPrinterNo'),
  cloudPrintTest: operation('vx-printer-cloudPrintTest'),

  // --- How the older modes print --------------------------------------------------------------

  async fetchPrintSetting(printBillType: string) {
    const { data } = await printSetting({ jsonParam: { printBillType } });
    return data;
  },

  savePrintSetting: (settings: PrintSettings) => savePrintSetting({ jsonParam: settings }),

  /** `{ jsonParam: { shopId } }` */
  fetchTagTemplates: operation<Rows<TagTemplate>>('vx-printer-fetchTagTemplates'),

  /** Without an id the shop's default, if it has one. */
  async fetchTagTemplate(id?: number) {
    const { data } = await tagTemplate({ jsonParam: { id } });
    return data;
  },

  async saveTagTemplate(template: TagTemplate, hashKey: string) {
    const { data } = await saveTagTemplate({ hashKey, jsonParam: template });
    return { ...data, id: data?.id ?? template.id };
  },

  /** `{ jsonParam: { id } }` */
  setDefaultTagTemplate: operation('vx-printer-setDefaultTagTemplate'),
};
