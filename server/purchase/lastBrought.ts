import { GIFT_LINE } from '../../src/bill/giftLine';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { divide, round, times } from '../../src/core/numbers/DecimalMath';
import { costOf } from '../bill/billLines';
import { toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { rows, value } from '../core/records/db';
import { groupedBy } from '../core/records/groupedBy';
import { styleOf } from '../goods/styles';
import { takeLatest } from '../sale/lastBought';
import type { Sku } from '../stock/openGoods';
import { boughtLineOf, boughtPrice, type SentBack } from './boughtLine';
import { paidShareOf } from './paidShareOf';

/** Pieces of a purchase that can still go back. */
interface Brought {
  id: number;
  bill: number;
  compId: number;
  num: number;
  realPrice: number;
}

/** What goes back, below 0 in number, or a single piece. */
type Leaving = Sku & Pick<SentBack, 'num' | 'boughtLineId'>;

const countOf = ({ num }: Leaving) => Math.abs(amount(num)) || 1;

const numOf = (pieces: Brought[]) => sum(pieces.map(({ num }) => num));

/**
 * What suppliers have brought of a colour and size, the latest first and gifts last, without what went back to them, except
 * by bills that are saved anew. Which pieces were sold since makes no difference.
 */
function notGivenBack(
  { tenantSpuId, colorId, sizeId }: Sku,
  { unitId }: Session,
  renewed: readonly number[],
) {
  const lines = rows<Brought & { typeId: number }>(
    `SELECT id, bill, compId, num, realPrice, typeId FROM line INDEXED BY line_by_style
     WHERE tenantSpuId = ? AND kind = 'purchase' AND flag = 1 AND unitId = ?
     AND colorId = ? AND sizeId = ? AND compId > 0
     AND bill NOT IN (SELECT value FROM json_each(?)) ORDER BY proDate, bill, num > 0, id`,
    Number(tenantSpuId),
    unitId,
    Number(colorId) || 0,
    Number(sizeId) || 0,
    JSON.stringify(renewed),
  );
  const taken = new Map<number, number>();
  let held: typeof lines = [];
  for (const line of lines) {
    const isGift = line.typeId === GIFT_LINE;
    if (line.num < 0) {
      const his = held.filter(({ compId }) => compId === line.compId);
      takeLatest(his, -line.num, taken);
    } else held = isGift ? [...held, line] : [line, ...held];
  }
  return held
    .map((line): Brought => ({ ...line, num: sum([line.num, -(taken.get(line.id) ?? 0)]) }))
    .filter(({ num }) => num > 0);
}

/**
 * Which pieces go back: the latest of the named supplier, or else of the last one who has brought so many. Where nobody
 * has, they go to several.
 */
function broughtPieces(
  leaving: Leaving,
  session: Session,
  supplier: unknown = 0,
  renewed: readonly number[] = [],
) {
  const count = countOf(leaving);
  const held = notGivenBack(leaving, session, renewed);
  const broughtBy = (suppId: number) =>
    takeLatest(
      held.filter(({ compId }) => compId === suppId),
      count,
    );
  if (Number(supplier)) return broughtBy(Number(supplier));
  const senders = [...new Set(held.map(({ compId }) => compId))];
  const all = senders.find((suppId) => numOf(broughtBy(suppId)) === count);
  return all ? broughtBy(all) : takeLatest(held, count);
}

/** Who brought a style last, in whichever size. */
export const lastBringer = (styleId: unknown, { unitId }: Session) =>
  value(
    `SELECT compId FROM line WHERE tenantSpuId = ? AND kind = 'purchase' AND flag = 1 AND unitId = ?
     AND num > 0 AND compId > 0 ORDER BY proDate DESC, bill DESC LIMIT 1`,
    Number(styleId),
    unitId,
  ) ?? 0;

/** Whose goods they are when nobody says it: what goes back is his who brought it. */
export function supplierOf(line: Leaving, session: Session): number {
  const [brought] = amount(line.num) < 0 ? broughtPieces(line, session) : [];
  if (brought) return brought.compId;
  const { tenantSpuId } = line;
  return Number(styleOf(tenantSpuId, session)?.suppId) || lastBringer(tenantSpuId, session);
}

/** Enough for a sum of thousands of pieces to be right to the cent. */
const AVERAGE_DECIMALS = 6;

function averageOf(pieces: Brought[], leaving: Leaving, session: Session) {
  const count = countOf(leaving);
  const unknown = sum([count, -numOf(pieces)]);
  const paid = pieces.map(({ bill, num, realPrice }) =>
    times(num, times(realPrice, paidShareOf(bill, session))),
  );
  const usual = unknown ? times(unknown, costOf(leaving, session)) : 0;
  return round(divide(sum([...paid, usual]), count), AVERAGE_DECIMALS);
}

/** What each of these pieces was bought for, if any of them was; the others are worth their cost. */
export function broughtPrice(leaving: Leaving, session: Session, supplier?: unknown) {
  const pieces = broughtPieces(leaving, session, supplier);
  return pieces.length ? averageOf(pieces, leaving, session) : undefined;
}

/**
 * What a piece is worth that goes back: what was paid on the purchase where somebody has chosen it. Of several others it is
 * the average, so that together they bring what they cost.
 */
export function backPrice(leaving: Leaving, session: Session, supplier?: unknown): number {
  const bought = boughtLineOf(leaving, session);
  if (bought && [0, bought.compId].includes(Number(supplier) || 0)) {
    return boughtPrice(bought, session);
  }
  return broughtPrice(leaving, session, supplier) ?? costOf(leaving, session);
}

/**
 * A line with the supplier whose goods they are. What several have brought goes back to each of them, and where some bills
 * are saved anew, to whom it went by them.
 */
export function bySender<Line extends SaleFormLine>(
  line: Line,
  session: Session,
  renewed: readonly number[] = [],
): [supplier: number, line: Line][] {
  const chosen = boughtLineOf(line, session);
  if (chosen?.compId) return [[chosen.compId, line]];
  const pieces = amount(line.num) < 0 ? broughtPieces(line, session, 0, renewed) : [];
  const [first, ...others] = groupedBy(pieces, ({ compId }) => compId);
  if (!first) return [[supplierOf(line, session), line]];
  if (!others.length) return [[first[0], line]];
  const isUsual = line.realPrice === averageOf(pieces, line, session);
  const part = (suppId: number, own: Brought[], count: number): [number, Line] => {
    const num = -count;
    const realPrice = isUsual ? averageOf(own, { ...line, num }, session) : amount(line.realPrice);
    const money = toPrice(times(num, realPrice), session);
    return [suppId, { ...line, num, realPrice, money }];
  };
  const theirs = others.map(([suppId, own]) => part(suppId, own, numOf(own)));
  // What nobody has brought goes with the others of the latest one.
  const rest = sum([-amount(line.num), ...theirs.map(([, { num }]) => num)]);
  return [part(...first, rest), ...theirs];
}
