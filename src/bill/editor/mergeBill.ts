import { type TextKey, t } from '../../core/texts/i18n';
import { changedLines } from '../changedLines';
import type { BillModel } from './BillModel';
import type { LoadedBill, LoadedLine } from './LoadedBill';
import { goodsKeyOf, ownKey } from './styleMap';

/** What the user enters beside the goods, by its name on the bill. */
const PARTICULARS: Record<string, TextKey> = {
  compId: 'customer',
  ownerId: 'salesperson',
  ownerIds: 'salesperson',
  proDate: 'businessTime',
  rem: 'remark',
  favorMoney: 'favorMoney',
  otherCost: 'otherCost',
  otherShop: 'shop',
  notProduceScore: 'score',
  usedScore: 'scoreDeduction',
};

type Main = Record<string, unknown>;
type SavedBill = Pick<BillModel, 'main' | 'details'> & Partial<LoadedBill>;

function textOf(main: Main, field: string) {
  const value = main[field] || '';
  const text = typeof value === 'object' ? JSON.stringify(value) : String(value);
  return field === 'proDate' ? text.slice(0, 10) : text;
}

const keyOf = (line: LoadedLine) =>
  String(line.id ?? [goodsKeyOf(line), line.typeId ?? 0, line.num < 0].join());

/** Some bills say no prices, and their editor has those of the goods. */
const hasPrice = (line?: LoadedLine) => !line || typeof line.realPrice === 'number';

const lineText = (line: LoadedLine | undefined, isPriced: boolean) =>
  line && [line.num, isPriced ? line.realPrice : '', line.rem || ''].map(String).join();

/** What of it isn't in `main`: the older debts that are settled with it, and its coupons. */
const settledIn = ({ fin }: Partial<LoadedBill>) => fin?.verifyBillIds || '';
const couponsIn = ({ coups, couponKeys }: Partial<LoadedBill>) =>
  (coups ?? couponKeys ?? []).map(({ mineId }) => mineId).sort();

const paidIn = ({ payways = [] }: Partial<LoadedBill>) =>
  payways.map(({ accountId, typeId, money }) => [accountId, typeId, money].join(' ')).sort();

function byKey(lines: readonly LoadedLine[] = []) {
  const own = new Map<string, LoadedLine>();
  for (const line of lines) own.set(ownKey(keyOf(line), own), line);
  return own;
}

/**
 * Lays what was typed into a saved bill over the bill as others have left it. `parts` names what they
 * changed; with `isClash` some of it was changed here too, and what was typed counts.
 */
export function mergeBill(before: SavedBill, typed: LoadedBill, now: SavedBill) {
  const [old, mine, theirs] = [before.main, typed.main, now.main] as unknown as Main[];
  const parts = new Set<string>();
  let isClash = false;
  const main: Main = { ...mine, ...(mine.id ? { ver: theirs.ver } : {}) };
  for (const field of Object.keys(PARTICULARS).filter((name) => name in mine)) {
    const [was, own, other] = [old, mine, theirs].map((one) => textOf(one, field));
    if (other === was || other === own) continue;
    parts.add(t(PARTICULARS[field]));
    if (own === was) main[field] = theirs[field];
    else isClash = true;
  }

  /** Tells whether the others' choice holds. */
  function follows(title: TextKey, read: (bill: Partial<LoadedBill>) => unknown) {
    const [was, own, other] = [before, typed, now].map((bill) => String(read(bill)));
    if (other === was || other === own) return false;
    parts.add(t(title));
    if (own !== was) isClash = true;
    return own === was;
  }
  const rest: Partial<LoadedBill> = {};
  if (main.usedScore !== mine.usedScore) rest.specials = now.specials;
  if (follows('writeOff', settledIn)) {
    const { verifyBillIds, verifyMoney } = now.fin ?? {};
    rest.fin = { ...typed.fin, verifyBillIds, verifyMoney };
  }
  if (follows('coupons', couponsIn)) rest.coups = now.coups ?? [];
  // Money that others have taken or corrected stays: what is said of it here was about the former payment.
  if (String(paidIn(before)) !== String(paidIn(now))) {
    parts.add(t('payway'));
    rest.draftNotes = typed.draftNotes && { ...typed.draftNotes, payment: undefined };
  }

  const [known, own, others] = [before.details, typed.details, now.details].map(byKey);
  const details: LoadedLine[] = [];
  for (const key of new Set([...own.keys(), ...others.keys()])) {
    const all = [known, own, others].map((lines) => lines.get(key));
    const [, line, other] = all;
    const isPriced = all.every(hasPrice);
    const [wasText, ownText, otherText] = all.map((one) => lineText(one, isPriced));
    const isTheirs = ownText === wasText;
    if (!isTheirs && otherText !== wasText && otherText !== ownText) isClash = true;
    const chosen = isTheirs ? other : line;
    // A line that somebody else took off the bill is a new one when it stays.
    if (chosen) details.push(other ? chosen : { ...chosen, id: undefined });
  }
  for (const change of changedLines(before.details, now.details)) parts.add(change);
  return { form: { ...typed, ...rest, main, details } as LoadedBill, parts: [...parts], isClash };
}
