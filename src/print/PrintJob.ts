import type { BillSubType } from '../bill/BillSubType';
import type { BillType } from '../bill/BillType';
import type { PcConfig } from './OldPrintTemplateManager';
import type { CloudPrinter, PrinterType } from './PrintApi';
import type { PrintTemplate } from './PrintTemplate';

/** So many labels of one colour and size. */
export interface PrintItem {
  num: number;
  goodsItem: { tenantSpuId: number; colorID: number; sizeID: number };
}

/** Further parameters of the request for the paper; `jsonParam` goes over the common ones. */
interface PrintExtParams {
  jsonParam?: Record<string, unknown>;
  /** A transfer between shops of a chain. */
  isChain?: boolean;
  printItems?: PrintItem[];
  /** Labels of the goods codes that several shops share, and how they look. */
  isPZCode?: boolean;
  pzCodeTemplateId?: number;
  hideSendInfoFlag?: number;
  bizOrderType?: number;
  [parameter: string]: unknown;
}

/** What is to be printed. */
export interface PrintJob {
  printType: 'bill' | 'tag' | 'express';
  billType?: BillType;
  billSubType?: BillSubType;
  /** Of the bill; a waybill is known by the sale that it belongs to. */
  id?: number;
  extParams?: PrintExtParams;
  /** Only a page that shows whether `template` works. */
  isPrintTest?: boolean;
  /** The printer with what it prints; asked for where it isn't given. */
  template?: Partial<PrintTemplate>;
  /** The printer's Bluetooth address. */
  mac?: string;

  // Without templates the way to print says one of these.
  printerType?: PrinterType;
  cloudPrintConfig?: CloudPrinter;
  pcConfig?: PcConfig;
}
