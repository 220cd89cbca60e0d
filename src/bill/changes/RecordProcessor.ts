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

export const safeGetValVx = (value?: RecordFieldValue) =>
  String(value?.caption || value?.val || '');

export const dealAddOrDelItem = (changes: ChangeMap) =>
  Object.values(changes).map(
    ({ label, ov, nv }) => `${label}: ${safeGetValVx(ov)}${safeGetValVx(nv)}`,
  );

/** Fields without an old value only say what it is that changed. */
export const dealUpdateItem = (changes: ChangeMap) =>
  Object.values(changes).map(({ label, ov, nv }) =>
    ov ? `${label}: ${safeGetValVx(ov)} → ${safeGetValVx(nv)}` : `${label}: ${safeGetValVx(nv)}`,
  );

const group = (
  type: RecordRowType,
  entries: ChangeMap[] = [],
  textsOf: (changes: ChangeMap) => string[],
): RecordLineGroup[] => {
  const items = entries.map(textsOf).filter(({ length }) => length);
  return items.length ? [{ type, items }] : [];
};

/** Payments and lines that came, changed and went. */
export const processEntries = ({ adds, updates, dels }: Changes = {}) => [
  ...group('add', adds, dealAddOrDelItem),
  ...group('edit', updates, dealUpdateItem),
  ...group('delete', dels, dealAddOrDelItem),
];

/** What changed of the bill's head. */
export function processMain(changes: ChangeMap = {}) {
  const shown = Object.entries(changes).filter(([field]) => HEAD_FIELDS.includes(field));
  return group('edit', [Object.fromEntries(shown)], dealUpdateItem);
}

/** Groups of the same kind become one. */
export function mergeItemsByType(groups: readonly RecordLineGroup[]): RecordLineGroup[] {
  return Object.values(BillRecordModelRowType).flatMap((type) => {
    const items = groups.filter((one) => one.type === type).flatMap((one) => one.items);
    return items.length ? [{ type, items }] : [];
  });
}
