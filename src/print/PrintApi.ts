import { SaveKey } from '../core/SaveKey';
import { RequestSvc } from '../net/RequestSvc';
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

/** The print server's operations on printers. */
export const PrintApi = {
  fetchPrintPrinter: (shopId: number) =>
    RequestSvc.startRequest({ apiKey: 'vx-printer-fetchPrintPrinter', clientDeviceNo: shopId }),

  savePrintPrinter({ name, printerMac = '', printerType = '', ...record }: PrinterRecord) {
    const params = JSON.stringify({
      name,
      printerMac,
      printNumObj: {},
      pauseTime: 0,
      printLanguage: LANGUAGE,
      printerType,
    });
    return RequestSvc.startRequest({
      apiKey: 'vx-printer-savePrintPrinter',
      hashKey: new SaveKey().current,
      jsonParam: { ...record, printerTypeId: printerType || undefined, params, printCount: 2 },
    });
  },

  checkPrinterV2: (params: { printerMac: string; sn: string }) =>
    RequestSvc.startRequest({ apiKey: 'vx-printer-checkPrinterV2', ...params }),
};
