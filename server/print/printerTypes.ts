import { SceneType } from '../../src/print/SceneType';

interface PrinterKind {
  id: number;
  name: string;
  /** 1 prints papers, 3 labels. */
  type: number;
  /** 1 Bluetooth, 3 cloud box. */
  connectType: number;
  /** Characters in a line. */
  width: number;
}

const PAPER = 1;
const LABEL = 3;
const BLUETOOTH = 1;
const CLOUD = 3;
const MM_58 = 32;
const MM_80 = 48;

export const PRINTER_TYPES: PrinterKind[] = [
  { id: 100, name: '58mm小票机', type: PAPER, connectType: BLUETOOTH, width: MM_58 },
  { id: 270, name: '58mm便携小票机', type: PAPER, connectType: BLUETOOTH, width: MM_58 },
  { id: 280, name: '80mm小票机', type: PAPER, connectType: BLUETOOTH, width: MM_80 },
  { id: 290, name: '便携标签机', type: LABEL, connectType: BLUETOOTH, width: MM_58 },
  { id: 360, name: '桌面标签机', type: LABEL, connectType: BLUETOOTH, width: MM_80 },
  { id: 400, name: '云打印盒', type: PAPER, connectType: CLOUD, width: MM_80 },
  { id: 410, name: '云小票机', type: PAPER, connectType: CLOUD, width: MM_80 },
  { id: 420, name: '云标签机', type: LABEL, connectType: CLOUD, width: MM_58 },
];

/** The type of each Bluetooth printer that the maker has sold, by its address. */
export const BLUETOOTH_PRINTERS: Record<string, number> = {
  '00:15:83:2A:61:01': 270,
  '00:15:83:2A:61:02': 280,
  '00:15:83:2A:61:03': 290,
};

/** What a printer is for, by its type. */
export const scenesOf = (printerTypeId: unknown) => {
  const isForLabels = PRINTER_TYPES.find(({ id }) => id === Number(printerTypeId))?.type === LABEL;
  return String(isForLabels ? SceneType.barcode : SceneType.bill);
};

/** How many characters a printer puts into a line; small paper fits every printer. */
export const lineWidth = (printerTypeId: unknown) =>
  PRINTER_TYPES.find(({ id }) => id === Number(printerTypeId))?.width ?? MM_58;
