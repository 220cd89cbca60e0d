import type { TextKey } from '../../core/texts/i18n';

/** A part of the barcodes that new goods get. */
export type RuleItem =
  | { kind: 'LITERAL'; value: string }
  | { kind: 'DATE'; field: 'marketDate'; yearDigits: 2 | 4 }
  | { kind: 'STYLE' | 'COLOR' | 'SIZE' | 'SERIAL' };

type RuleKind = RuleItem['kind'];

export const MOST_LETTERS = 30;

/** What can be added, in this order. */
export const CANDIDATES: { item: RuleItem; name: TextKey }[] = [
  { item: { kind: 'STYLE' }, name: 'codeOfStyle' },
  { item: { kind: 'COLOR' }, name: 'codeOfColor' },
  { item: { kind: 'SIZE' }, name: 'codeOfSize' },
  { item: { kind: 'SERIAL' }, name: 'runningNumber' },
  { item: { kind: 'LITERAL', value: '' }, name: 'fixedText' },
  { item: { kind: 'DATE', field: 'marketDate', yearDigits: 4 }, name: 'marketDateInCode' },
];

const KINDS = CANDIDATES.map(({ item }) => item.kind);

/** Why a part can't stand in a barcode; nothing for a good one. */
export function itemFault(item: RuleItem): TextKey | undefined {
  if (!KINDS.includes(item?.kind)) return 'unknownCodePart';
  const isText = item.kind === 'LITERAL';
  return isText && !/^[A-Za-z0-9]{1,20}$/.test(item.value) ? 'fixedTextRule' : undefined;
}

/** What is wrong with a rule, and where. Each piece of goods must get a code of its own. */
export function validateRule(items: RuleItem[]): { message: TextKey; index?: number } | null {
  for (const [index, item] of items.entries()) {
    const message = itemFault(item);
    if (message) return { message, index };
  }
  const kinds = new Set(items.map(({ kind }) => kind));
  const tellsSkus = (['STYLE', 'COLOR', 'SIZE'] as const).every((kind) => kinds.has(kind));
  return tellsSkus || kinds.has('SERIAL') ? null : { message: 'ruleNotUnique' };
}

interface Goods {
  styleCode: string;
  color: string;
  size: string;
  marketDate: string;
  /** Draws the next number; only a rule that wants one does. */
  nextNumber: () => number;
}

const SERIAL_DIGITS = 5;

const PARTS: { [Kind in RuleKind]: (item: RuleItem & { kind: Kind }, goods: Goods) => string } = {
  LITERAL: ({ value }) => value,
  DATE: ({ yearDigits }, { marketDate }) => marketDate.slice(4 - yearDigits),
  STYLE: (_item, { styleCode }) => styleCode,
  COLOR: (_item, { color }) => color,
  SIZE: (_item, { size }) => size,
  SERIAL: (_item, { nextNumber }) => String(nextNumber()).padStart(SERIAL_DIGITS, '0'),
};

/** The barcode that a rule makes, of letters and digits only. */
export const barcodeBy = (items: RuleItem[], goods: Goods): string =>
  items
    .map((item) => PARTS[item.kind](item as never, goods))
    .join('')
    .replace(/[^A-Za-z0-9]/g, '');
