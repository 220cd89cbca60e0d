/** A dictionary entry as the property lists show it. */
export interface PropsEntry {
  id: number;
  ver?: number;
  codeName: string;
  codeValue: number;
  /** 1 while in use. */
  flag: number;
  namepy?: string;
  rem?: string;
  /** JSON text of further settings. */
  props?: string;
  showOrder?: number;
  /** How many goods use the entry; not shown when below 0. */
  dresSpuCount?: number;
  /** The pinyin by which a pick list found the entry. */
  pyStr?: string;
}
