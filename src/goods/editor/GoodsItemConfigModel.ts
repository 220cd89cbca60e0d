/** How a row of the goods editor looks and what a tap on it does. */
export type EditUIType =
  | 'emptyLine'
  | 'pictures'
  | 'input'
  | 'barcode'
  | 'choice'
  | 'specs'
  | 'switch'
  | 'stock'
  | 'warning'
  | 'date'
  | 'group'
  | 'remark';

/** A row of the goods editor. */
export interface GoodsItemConfigModel {
  key: string;
  title: string;
  uiType: EditUIType;
  /** "num" for a number. */
  type?: string;
  /** The shop has chosen to see the row. */
  enableShow: boolean;
  /** The shop may hide it. */
  enableHidden: boolean;
  editEnable: boolean;
  isRequire?: boolean;
  hintMessage?: string;
  characterLengthLimit?: number;
  numberMinLimit?: number;
  numberMaxLimit?: number;
  /** Parts of a whole may be entered; otherwise a number is raised to the next whole one. */
  enableFloat?: boolean;
  /** What stands behind the number. */
  unit?: string;
}
