import { times } from '../../src/core/numbers/DecimalMath';
import { plainName } from '../../src/core/texts/plainName';
import { DictType } from '../../src/db/DictType';
import { linesOf } from '../bill/billLines';
import type { Line } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { withCaptions } from '../core/records/captions';
import { find, records } from '../core/records/record';
import { goodsFinder } from '../purchase/supplierGoods';
import type { Distribution } from './distribution';
import type { TheirLine } from './wholesale';

/** Lines by what they have in common with those of another bill. One colour and size can stand there at two prices. */
function byKey<AnyLine>(lines: AnyLine[], keyOf: (line: AnyLine) => string) {
  const seen = new Map<string, number>();
  return new Map(
    lines.map((line) => {
      const key = keyOf(line);
      const count = (seen.get(key) ?? 0) + 1;
      seen.set(key, count);
      return [`${key} ${count}`, line] as const;
    }),
  );
}

const nameOf = (...parts: unknown[]) => parts.map(plainName).join('_');

/** Finds lines of the shop whose colour or size has another name by now, here or where it came from. */
function followNames(before: Map<string, TheirLine>, own: Map<string, OwnLine>, session: Session) {
  const known = Object.entries({ colorId: DictType.color, sizeId: DictType.size }).map(
    ([field, typeId]) => {
      const entries = records('sc_dict', { typeId }, session);
      return { field, names: new Set(entries.map(({ codeName }) => nameOf(codeName))) };
    },
  );
  for (const [key, { vxCaption }] of before) {
    const same = known.filter(({ field, names }) => names.has(nameOf(vxCaption[field])));
    if (own.has(key) || same.length === known.length) continue;
    const [goods] = key.split('_');
    const found = [...own].find(
      ([ownKey, line]) =>
        !before.has(ownKey) &&
        ownKey.startsWith(`${goods}_`) &&
        same.every(({ field }) => nameOf(line.vxCaption[field]) === nameOf(vxCaption[field])),
    );
    if (!found) continue;
    own.delete(found[0]);
    own.set(key, found[1]);
  }
}

/** A line of the shop's purchase with the names of its colour and size. */
export type OwnLine = Line & Pick<TheirLine, 'vxCaption'>;

interface CountedLine {
  /** What its sender said when the shop took it in, and says now. */
  before?: TheirLine;
  now?: TheirLine;
  /** What the shop's purchase says of it. */
  own?: OwnLine;
  /** What comes of it: as the sender calls the goods, with the number and price that count here. */
  line?: TheirLine;
}

/** What a supplier's bill said and says, beside what the shop's purchase of it has. */
export function besidePurchase(
  linesBefore: TheirLine[],
  linesNow: TheirLine[],
  purchaseId: number,
  session: Session,
): Omit<CountedLine, 'line'>[] {
  const finder = goodsFinder(session);
  const sentName = ({ tenantSpuId, vxCaption }: TheirLine) => {
    const goods = finder.ofOrigin(tenantSpuId)?.id ?? -tenantSpuId;
    return nameOf(goods, vxCaption.colorId, vxCaption.sizeId);
  };
  const before = byKey(linesBefore, sentName);
  const now = byKey(linesNow, sentName);
  const own = byKey(withCaptions(linesOf(purchaseId), session), (line) =>
    nameOf(line.tenantSpuId, line.vxCaption.colorId, line.vxCaption.sizeId),
  );
  followNames(before, own, session);
  return [...new Set([...now.keys(), ...before.keys(), ...own.keys()])].map((key) => ({
    before: before.get(key),
    now: now.get(key),
    own: own.get(key),
  }));
}

/**
 * What a bill brings to the shop. Of one that was corrected when its goods were in stock, only the corrections are
 * taken over: what the shop has counted, priced, left out or added itself stays.
 */
export function countedLines(
  { bill, done, isChanged, isWithdrawn }: Distribution,
  session: Session,
): CountedLine[] {
  const lines = isWithdrawn ? [] : bill.lines();
  const isCorrected = isChanged || isWithdrawn;
  const purchase = isCorrected && done?.sent && find('purchase', done.purBillId, session);
  if (!purchase) return lines.map((line) => ({ before: done && line, now: line, line }));
  return besidePurchase(bill.lines(done.sent), lines, purchase.id, session).map((all) => ({
    ...all,
    line: countedLine(all),
  }));
}

function countedLine({ before, now, own }: CountedLine) {
  if (!now || !before) return now;
  const isCountedAnew = before.num !== now.num;
  if (!own) return isCountedAnew ? now : undefined;
  const num = isCountedAnew ? now.num : own.num;
  const realPrice = before.realPrice === now.realPrice ? own.realPrice : now.realPrice;
  const { colorId, sizeId } = own.vxCaption;
  const vxCaption = { ...now.vxCaption, colorId, sizeId };
  return { ...now, vxCaption, num, realPrice, money: times(num, realPrice) };
}

/** Goods that only the shop has on its purchase. */
export const addedLines = (lines: CountedLine[]) =>
  lines.flatMap(({ before, now, own }) => (own && !before && !now ? own : []));
