import { action, makeObservable, observable } from 'mobx';

export interface PrintCol {
  name?: string;
  align: 'left';
  sumbar?: string;
}

/** A column of the goods on a printed bill. */
export class BillPrintConfigItem {
  serverKey = '';
  col: PrintCol = { align: 'left' };
  /** What people call it. */
  colsname = '';
  width?: number = undefined;
  /** Offered in the settings. */
  show = false;
  enable = false;
  enableEditWeight = false;
  /** 0 plain, 2 emphasised. */
  font = 0;
  /** What the user chose; 0 and nothing mean the standard. */
  weight?: number = undefined;
  defaultWeight = 0;

  constructor(fields: Partial<BillPrintConfigItem> = {}) {
    Object.assign(this, fields);
    makeObservable(this, {
      width: observable,
      enable: observable,
      font: observable,
      weight: observable,
      change: action,
    });
  }

  change(fields: Partial<Pick<BillPrintConfigItem, 'enable' | 'weight'>>) {
    Object.assign(this, fields);
  }
}
