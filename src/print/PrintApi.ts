import type { Json } from '../core/Json';
import { SaveKey } from '../core/SaveKey';
import { operation, type Rows } from '../net/operation';
import type { SceneType } from './SceneType';

/** A printer set up for one scene of the shop. */
export interface PrinterRecord {
  id?: number;
  clientDeviceNo: number;
  /** 1 Bluetooth, 3 cloud box. */
  connectTypeId: number;
  scene: SceneType;
  name: string;
  code?: string;
  printerMac?: string;
  printerType?: number | string;
  flag?: number;
}

const LANGUAGE = 'zh';

const printersOfShop = operation<Rows<PrinterRecord>>('vx-printer-fetchPrintPrinter');
const savePrinter = operation('vx-printer-savePrintPrinter');

/** The print server's operations on printers. */
export const PrintApi = {
  fetchPrintPrinter: (shopId: number) => printersOfShop({ clientDeviceNo: shopId }),

  savePrintPrinter({ name, printerMac = '', printerType = '', ...record }: PrinterRecord) {
    const params = JSON.stringify({
      name,
      printerMac,
      printNumObj: {},
      pauseTime: 0,
      printLanguage: LANGUAGE,
      printerType,
    });
    return savePrinter({
      hashKey: new SaveKey().current,
      jsonParam: { ...record, printerTypeId: printerType || undefined, params, printCount: 2 },
    });
  },

  /** The printers that are bound to this device, set up or not. */
  fetchPrinters: operation<Rows<Json>>('vx-printV2-printers'),
  checkPrinterV2: operation<Json>('vx-printer-checkPrinterV2'),
};
