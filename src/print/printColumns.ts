import type { TextKey } from '../core/texts/i18n';

export const BillPrintConfigItemColName = {
  Code: 'code',
  Name: 'name',
  Color: 'color',
  Size: 'size',
} as const;

export interface PrintColumn {
  name: string;
  title: TextKey;
  /** Its share of the line, unless the user chose another. */
  weight: number;
  /** Printed as long as nobody has said otherwise. */
  enable: boolean;
  enableEditWeight: boolean;
  /** The total shown under it. */
  sumbar?: string;
  /** The name under which the settings of a kind of bill keep it. */
  serverKey: string;
}

const column = (
  name: string,
  title: TextKey,
  weight: number,
  enable: boolean,
  serverKey: string,
  more: Partial<PrintColumn> = {},
): PrintColumn => ({ name, title, weight, enable, enableEditWeight: true, serverKey, ...more });

const fixed = { enableEditWeight: false };

/** What a line of a printed bill can say, in the order in which it stands there. */
export const PRINT_COLUMNS: PrintColumn[] = [
  column('code', 'styleCode', 30, true, 'printSpuCode'),
  column('name', 'name', 30, true, 'printName'),
  column('color', 'color', 20, false, 'printColor'),
  column('size', 'size', 15, false, 'printSize'),
  column('num', 'num', 20, true, 'printNum', { sumbar: 'totalnum' }),
  column('price', 'listPrice', 15, false, 'printOriginalPrint'),
  column('discount', 'discount', 15, false, 'printDiscount'),
  column('realprice', 'unitPrice', 20, true, 'printUnivalence'),
  column('total', 'subtotal', 20, true, 'printSubtotal', { sumbar: 'goodsSum' }),
  column('remark', 'remark', 15, false, 'printRemark'),
  column('serialNumber', 'serialNumber', 15, false, 'printSerialNumber'),
  column('specifications', 'specifications', 15, false, 'printSpecifications', fixed),
  column('balance', 'balanceOwed', 15, false, 'printBalance', fixed),
  column('score', 'score', 15, false, 'printClientScore', fixed),
];
