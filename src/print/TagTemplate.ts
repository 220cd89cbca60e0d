import type { TextKey } from '../core/texts/i18n';

export interface TagField {
  /** 1 when the label shows it. */
  print: 0 | 1;
  /** Stands before the value. */
  prefix: string;
}

/** How a shop's labels look. */
export interface TagTemplate {
  id?: number;
  ver?: number;
  name: string;
  shopId?: number;
  /** Millimetres. */
  width: number;
  high: number;
  printCount: number;
  /** 1 for the template that a shop's labels follow unless another is chosen. */
  defaultFlag: 0 | 1;
  /** Dots, of which a millimetre has 8. */
  marginTop?: number;
  leftSize?: number;
  lineMarginBottom?: number;
  /** As many labels as there are pieces in stock. */
  printCountByStockNum?: boolean | 0 | 1;
  /** CONTRAST 0 to 3 and SPEED 0 to 5 of the label printer. */
  contrast?: number;
  speed?: number;
  fields: Record<string, TagField>;
}

/** What a label can say, in the order in which it stands there. */
export const TAG_FIELDS: { name: string; title: TextKey; isStandard?: boolean }[] = [
  { name: 'code', title: 'styleCode', isStandard: true },
  { name: 'name', title: 'name', isStandard: true },
  { name: 'color', title: 'color', isStandard: true },
  { name: 'size', title: 'size', isStandard: true },
  { name: 'price', title: 'price', isStandard: true },
  { name: 'retailPrice', title: 'retailPrice' },
  { name: 'tagPrice', title: 'tagPrice' },
  { name: 'brand', title: 'brand' },
  { name: 'season', title: 'season' },
  { name: 'execStd', title: 'execStandard' },
  { name: 'safetyCat', title: 'safetyCategory' },
  { name: 'grade', title: 'grade' },
  { name: 'origin', title: 'placeOfOrigin' },
  { name: 'inspecter', title: 'inspector' },
  { name: 'barcode', title: 'barcode', isStandard: true },
];
