import { BillRecordType } from '../../src/bill/BillRecordType';
import { goodsKeyOf } from '../../src/bill/editor/styleMap';
import { Features } from '../../src/core/rights/Features';
import { pieceNum } from '../bill/billLines';
import { seenBill } from '../bill/billList';
import { isUnsold } from '../bill/unsold';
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
type HandedOut = Record<string, number>;

const SOLD = 'SELECT id, tenantSpuId, colorId, sizeId, num FROM line WHERE bill = ? AND num > 0';

/** Those of an order, and those in a parcel, have gone out already. */
const isOnItsWay = ({ srcType, logisFlag }: Bill) =>
  srcType === BillRecordType.OrderBill || Number(logisFlag) === 1;

/**
 * What of a sale nobody has handed out yet, by colour and size. Pieces that come back are taken off it first:
 * nobody gets what he was paid back for.
 */
export function goodsToHandOut(sale: Bill, session: Session): Pieces[] {
  if (sale.flag !== 1 || isUnsold(sale) || isOnItsWay(sale)) return [];
  if (sale.shopId !== session.shopId || !may(Features.sale.add, session)) return [];
  const handedOut: HandedOut = sale.handedOut ?? {};
  const returned = returnedOf(sale.id);
  const goods = new Map<string, Pieces>();
  for (const { id, num, ...sku } of rows<Pieces & { id: number }>(SOLD, sale.id)) {
    if (styleOf(sku.tenantSpuId, session)?.servFlag === 1) continue;
    const key = goodsKeyOf(sku);
    const before = goods.get(key)?.num ?? -(handedOut[key] ?? 0);
    goods.set(key, { ...sku, num: sum([before, num, -(returned.get(id) ?? 0)]) });
  }
  return [...goods.values()].filter(({ num }) => num > 0);
}

/** Notes what a customer takes along of his sale. It has left the stock when it was sold. */
export function handOut({ id, goods = [] }: { id?: number; goods?: Pieces[] }, session: Session) {
  const sale = seenBill('sale', id, session);
  if (sale.flag !== 1) refuseEnded('单据已作废');
  if (sale.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  const open = new Map(goodsToHandOut(sale, session).map((sku) => [goodsKeyOf(sku), sku.num]));
  const handedOut: HandedOut = { ...sale.handedOut };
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
