import { countText, recorded } from '../../core/texts/figureText';
import { moneyText } from '../../core/texts/moneyText';

/** A value that changed, as it is stored and as people read it. */
export interface RecordFieldValue {
  val?: string | number;
  caption?: string;
}

export interface RecordFieldChange {
  label: string;
  ov?: RecordFieldValue;
  nv?: RecordFieldValue;
}

/** What changed of a bill's head, of a payment or of a line, by field. */
export type ChangeMap = Record<string, RecordFieldChange>;

export interface Changes {
  adds?: ChangeMap[];
  updates?: ChangeMap[];
  dels?: ChangeMap[];
}

/** In the order in which they are shown. */
export const BillRecordModelRowType = {
  add: 'add',
  edit: 'edit',
  delete: 'delete',
  invalidate: 'invalidate',
} as const;

export type RecordRowType = keyof typeof BillRecordModelRowType;

/** Changes of one kind; each item holds the texts of one entry. */
export interface RecordLineGroup {
  type: RecordRowType;
  items: string[][];
}

const HEAD_FIELDS = [
  'proDate',
  'totalMoney',
  'favorMoney',
  'otherCost',
  'totalNum',
  'ownerId',
  'ownerIds',
  'compId',
  'priceType',
  'rechargeMoney',
  'giftsMoney',
  'giftsScore',
  'rem',
];

/** Figures of the head, of payments and of lines, and how people read them. */
const FIGURES: Record<string, (figure: number) => string> = {
  totalMoney: moneyText,
  favorMoney: moneyText,
  otherCost: moneyText,
  rechargeMoney: moneyText,
  giftsMoney: moneyText,
  realPrice: moneyText,
  money: moneyText,
  totalNum: countText,
  giftsScore: countText,
  num: countText,
};

function valueText(field: string, { caption, val }: RecordFieldValue = {}) {
  const text = caption || val || '';
  return FIGURES[field] ? recorded(text, FIGURES[field]) : String(text);
}

/** What has only one of both values came or went, or says what it is that changed. */
const textsOf = (changes: ChangeMap) =>
  Object.entries(changes).map(([field, { label, ov, nv }]) => {
    const values = [ov, nv].flatMap((value) => (value ? valueText(field, value) : []));
    return `${label}: ${values.join(' → ')}`;
  });

const group = (type: RecordRowType, entries: ChangeMap[] = []): RecordLineGroup[] => {
  const items = entries.map(textsOf).filter(({ length }) => length);
  return items.length ? [{ type, items }] : [];
};

/** Payments and lines that came, changed and went. */
export const processEntries = ({ adds, updates, dels }: Changes = {}) => [
  ...group('add', adds),
  ...group('edit', updates),
  ...group('delete', dels),
];

/** What changed of the bill's head. */
export function processMain(changes: ChangeMap = {}) {
  const shown = Object.entries(changes).filter(([field]) => HEAD_FIELDS.includes(field));
  return group('edit', [Object.fromEntries(shown)]);
}

/** Groups of the same kind become one. */
export function mergeItemsByType(groups: readonly RecordLineGroup[]): RecordLineGroup[] {
  return Object.values(BillRecordModelRowType).flatMap((type) => {
    const items = groups.filter((one) => one.type === type).flatMap((one) => one.items);
    return items.length ? [{ type, items }] : [];
  });
}
