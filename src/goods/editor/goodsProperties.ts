import { discountIn } from '../../core/numbers/discount';
import { DictType } from '../../db/DictType';
import type { GoodsDetail } from './GoodsDetail';

/** What a row of the editor shows. */
export type RowText = string | number | undefined;

/** What it stands for: a text, an amount, the code of an entry or a switch. */
export type RowValue = RowText | boolean;

/** A value that somebody chose for goods of which many are made at once. */
export interface PropertyChoice {
  /** What the server gets. */
  value: RowValue;
  showValue: RowText;
}

/** A value of the style: the text that its row shows, and what the server gets. */
export interface PropertyValue {
  name: RowValue;
  codeValue: RowValue;
  /** Of a supplier: by which rules prices follow from what he charges. */
  calcPriceConfig?: string;
  /** Of a brand: its ratios, as JSON text. */
  props?: string;
}

export const COMMON = [
  'name',
  'code',
  'purPrice',
  'tagPrice',
  'stdprice1',
  'stdprice2',
  'stdprice3',
  'stdprice4',
  'stdprice5',
  'discount',
  'special',
  'marketDate',
  'flag',
];

export const TYPED = [
  'gbCode',
  'rem',
  'saleCycle',
  'saleEndDate',
  'isPublic',
  'spuGroups',
  'priceBySku',
  'invWarnMin',
  'invWarnMax',
  'arrivalTime',
];

/** Chosen from lists: their names come as captions. */
export const CHOSEN = [
  'unit',
  'classId',
  'brandId',
  'season',
  'styleId',
  'gradeId',
  'safetyCatId',
  'inspecterId',
  'originId',
  'execStdId',
  'liningId',
  'orgSuppId',
];

/** A style can have several of these. */
export const MATERIALS: Record<string, number> = {
  inmaterial: DictType.inmaterial,
  ingredients: DictType.ingredients,
};

export const SWITCHES = ['special', 'isPublic', 'priceBySku', 'flag'];

/** Days come with a time that nobody entered. */
const DAYS = ['marketDate', 'saleEndDate', 'arrivalTime'];

const isGiven = (field: unknown): field is string | number =>
  field !== undefined && field !== null && field !== '';

/** Prices that can be left out: goods without them cost the retail price. */
const OTHER_PRICES = ['stdprice2', 'stdprice3', 'stdprice4', 'stdprice5'];

function typedValue(key: string, given: string | number): PropertyValue {
  if (OTHER_PRICES.includes(key) && !Number(given)) return { name: '', codeValue: given };
  if (key === 'discount') return { name: discountIn('percent', given), codeValue: given };
  const shown = SWITCHES.includes(key)
    ? Number(given) === 1
    : DAYS.includes(key)
      ? String(given).slice(0, 10)
      : given;
  return { name: shown, codeValue: shown };
}

/** What a style has of one kind of material, as its row has it. */
export const materialCodes = (typeId: number, spuProps: GoodsDetail['spuProps'] = []) =>
  spuProps
    .flatMap(({ propTypeId, propId }) => (Number(propTypeId) === typeId && propId ? propId : []))
    .join();

/** The properties of a loaded style by the keys of their rows. */
export function propertiesOf(detail: GoodsDetail) {
  const { spuCommonDto, spuExtraDto, spuProps = [] } = detail;
  const properties: Record<string, PropertyValue> = {};
  for (const [keys, record] of [
    [COMMON, spuCommonDto],
    [TYPED, spuExtraDto],
  ] as const) {
    for (const key of keys) {
      const given = record[key];
      if (isGiven(given)) properties[key] = typedValue(key, given);
    }
  }
  for (const key of CHOSEN) {
    const codeValue = spuExtraDto[key];
    if (isGiven(codeValue) && Number(codeValue)) {
      properties[key] = { name: spuExtraDto.vxCaption?.[key] ?? '', codeValue };
    }
  }
  for (const [key, typeId] of Object.entries(MATERIALS)) {
    const codeValue = materialCodes(typeId, spuProps);
    const name = spuExtraDto.vxCaption?.[key] ?? '';
    if (codeValue) properties[key] = { name, codeValue };
  }
  return properties;
}
