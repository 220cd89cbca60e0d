import { BillType } from '../bill/BillType';

/** The numbers by which the print server knows the kinds of bills. */
const CODES: Partial<Record<BillType, string>> = {
  [BillType.SALE]: '1',
  [BillType.PURCHASE]: '2',
  [BillType.RECEIPT]: '3',
  [BillType.PAY]: '4',
  [BillType.TRANSFERS]: '5',
  [BillType.PURCHASE_ORDER]: '6',
  [BillType.ORDER]: '7',
  [BillType.RECHARGE]: '10',
};

export const printBillTypeOf = (billType: BillType) => CODES[billType] ?? '0';

/** How one kind of bill is printed, as the server keeps it for a shop. */
export interface PrintSettings {
  printBillType: string;
  /** Columns by their `serverKey`; one that is missing is as in the table of columns. */
  columns: Record<string, { enable: boolean; weight?: number; font?: number }>;
  setting: PrintSettingValues;
  enableSeparateLinePrint: boolean;
  /** Seconds between two papers. */
  ticketPaperInterval: number;
  /** The one of several papers that carries no code, such as the shop's own; 0 for none. */
  numberOfPageNotPrintBarcode: number;
}

/** Switches and values; a paper without any of them is complete. */
export interface PrintSettingValues {
  /** The style stands only at its first line. */
  detSuppressRepeatSpu?: boolean;
  /** 1 to 4 papers. */
  printCount?: number;
  /** Above and below everything else. */
  printTitle?: string;
  printFooter?: string;
}

export const standardPrintSettings = (printBillType: string): PrintSettings => ({
  printBillType,
  columns: {},
  setting: {},
  enableSeparateLinePrint: false,
  ticketPaperInterval: 1,
  numberOfPageNotPrintBarcode: 0,
});
