import { BillRecordType } from '../../src/bill/BillRecordType';
import { goodsKeyOf } from '../../src/bill/editor/styleMap';
import { Features } from '../../src/core/rights/Features';
import { pieceNum } from '../bill/billLines';
import { seenBill } from '../bill/billList';
import { isUnsold, UNSOLD_IDS } from '../bill/unsold';
import type { Bill, Line } from '../core/billKinds';
import { may } from '../core/people/rights';
import { refuse, refuseEnded, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { update } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { returnedOf } from './goodsLeft';

type Pieces = Pick<Line, 'tenantSpuId' | 'colorId' | 'sizeId' | 'num'>;

/** By goods, since a changed sale may have other lines for them. */
type PiecesOut = Record<string, number>;

const SOLD = 'SELECT id, tenantSpuId, colorId, sizeId, num FROM line WHERE bill = ? AND num > 0';

/** By colour and size, what of a sale was neither taken along nor put into its parcel; below 0 too much was. */
function restOf(sale: Bill, session: Session): Pieces[] {
  const { handedOut = {}, inParcel = {} } = sale;
  const returned = returnedOf(sale.id);
  const goods = new Map<string, Pieces>();
  for (const { id, num, ...sku } of rows<Pieces & { id: number }>(SOLD, sale.id)) {
    if (styleOf(sku.tenantSpuId, session)?.servFlag === 1) continue;
    const key = goodsKeyOf(sku);
    const before = goods.get(key)?.num ?? -sum([handedOut[key] ?? 0, inParcel[key] ?? 0]);
    goods.set(key, { ...sku, num: sum([before, num, -(returned.get(id) ?? 0)]) });
  }
  return [...goods.values()];
}

/**
 * What of a sale is still here. Pieces that come back are taken off it first: nobody gets what he was paid back for.
 */
export function piecesHere(sale: Bill, session: Session): Pieces[] {
  const { flag, logisFlag, inParcel } = sale;
  // Of earlier parcels nobody noted what they hold.
  const isAllSent = Number(logisFlag) === 1 && !inParcel;
  if (flag !== 1 || isUnsold(sale) || isAllSent) return [];
  return restOf(sale, session).filter(({ num }) => num > 0);
}

/** A parcel that was ordered goes as it is, whatever becomes of its sale. */
export function warnOfParcel(sale: Bill, old: Bill | undefined, session: Session) {
  if (Number(sale.logisFlag) !== 1) return [];
  const isSame = old?.compId === sale.compId && restOf(sale, session).every(({ num }) => !num);
  return isSame
    ? []
    : [`快递${sale.logisNo}仍按原来的收件人和货品发出，如需更改，请先在单据的快递信息中取消快递`];
}

/** The few sales of which something came back or was taken along: of all others everything is still here. */
const TOUCHED_IDS = `SELECT bill FROM line WHERE id IN (SELECT relId FROM line WHERE relId > 0 AND flag = 1)
  UNION ALL SELECT bill FROM line WHERE id IN (SELECT soldLine FROM returnedPiece)
  UNION ALL SELECT id FROM rec INDEXED BY rec_handed_out
    WHERE json_extract(data, '$.handedOut') IS NOT NULL`;

/** The same as a condition for lists of sales without a parcel. */
export const HAS_PIECES_HERE = `id NOT IN (${UNSOLD_IDS}) AND json_extract(data, '$.salesNum') > 0
  AND (id NOT IN (${TOUCHED_IDS}) OR EXISTS (
  SELECT 1 FROM line sold WHERE sold.bill = rec.id AND sold.num > 0
  GROUP BY sold.tenantSpuId, sold.colorId, sold.sizeId
  HAVING sum(sold.num
    - (SELECT ifnull(sum(abs(num)), 0) FROM line WHERE flag = 1 AND relId > 0 AND relId = sold.id)
    - (SELECT ifnull(sum(num), 0) FROM returnedPiece WHERE soldLine = sold.id)
  ) > ifnull(json_extract(rec.data, '$.handedOut."' || sold.tenantSpuId || '_' || sold.colorId || '_' || sold.sizeId || '"'), 0)))`;

/** What its customer can take along. What came of an order was handed out with its delivery. */
export function goodsToHandOut(sale: Bill, session: Session): Pieces[] {
  const isHere = sale.srcType !== BillRecordType.OrderBill && sale.shopId === session.shopId;
  return isHere && may(Features.sale.add, session) ? piecesHere(sale, session) : [];
}

/** Notes what a customer takes along of his sale. It has left the stock when it was sold. */
export function handOut({ id, goods = [] }: { id?: number; goods?: Pieces[] }, session: Session) {
  const sale = seenBill('sale', id, session);
  if (sale.flag !== 1) refuseEnded('单据已作废');
  if (sale.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  const open = new Map(goodsToHandOut(sale, session).map((sku) => [goodsKeyOf(sku), sku.num]));
  const handedOut: PiecesOut = { ...sale.handedOut };
  for (const sku of goods) {
    const key = goodsKeyOf(sku);
    const num = pieceNum(sku.num);
    const left = sum([open.get(key) ?? 0, -num]);
    if (num <= 0) refuse('请输入发货数量');
    if (left < 0) refuse('发货数量超过未发数量');
    open.set(key, left);
    handedOut[key] = sum([handedOut[key] ?? 0, num]);
  }
  if (!goods.length) refuse('请输入发货数量');
  const { ver } = update('sale', sale.id, { handedOut }, session);
  return { val: sale.id, ver };
}
