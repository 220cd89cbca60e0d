import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm, SaleFormLine } from '../../src/bill/saleForm';
import { times } from '../../src/core/numbers/DecimalMath';
import { portionChange } from '../../src/orders/portionChange';
import { linesMoney, linesOf } from '../bill/billLines';
import { favorOf, keepsDebtApart, otherCostOf, roundedGoods } from '../bill/billMoney';
import { isUnsold } from '../bill/unsold';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { find, get, records } from '../core/records/record';
import { skuTitle } from '../goods/styles';
import { hasGivenCoupons } from '../marketing/promotions';
import { lineKey } from '../stock/openGoods';
import { checkAwaited, ORDER, orderLines } from './deliveries';

/** The customers' orders that lines deliver goods of. */
export function ordersOf(lines: SaleFormLine[] = []): number[] {
  const origins = lines.map(({ relBillDetId }) => Number(relBillDetId) || 0).filter(Boolean);
  if (!origins.length) return [];
  return rows<{ bill: number }>(
    `SELECT DISTINCT bill FROM line
     WHERE id IN (SELECT value FROM json_each(?)) AND +kind = 'order'`,
    JSON.stringify(origins),
  ).map(({ bill }) => bill);
}

const LINE_FIELDS = [
  'id',
  'relBillDetId',
  'typeId',
  'tenantSpuId',
  'colorId',
  'sizeId',
  'spuCode',
  'unit',
  'num',
  'price',
  'realPrice',
  'money',
  'rem',
] as const;

/** The order's lines come back whole; the rest of them is the order's own. */
const saleLine = (line: SaleFormLine) =>
  Object.fromEntries(LINE_FIELDS.map((name) => [name, line[name]])) as unknown as SaleFormLine;

const goodsSoldOn = (sale: Bill | undefined) => (sale && !isUnsold(sale) ? linesOf(sale.id) : []);

/** A delivery's goods with the order's fee. */
function wholePrice(form: SaleForm, order: Bill, session: Session) {
  const { otherCost } = restOfOrder(order, session, Number(form.main.id) || 0);
  return sum([roundedGoods(form, session), Math.max(otherCost, otherCostOf(form, session))]);
}

/** What a delivery comes to by its order, as its till says: never more than its goods and the order's fee. */
function agreedFor(form: SaleForm, order: Bill, session: Session) {
  const { agreedMoney } = form.main as Partial<Bill>;
  if (agreedMoney === undefined) return {};
  return { agreedMoney: Math.min(amount(agreedMoney), wholePrice(form, order, session)) };
}

/**
 * A sale whose lines come of an order is its delivery, whatever its form says, and only one that the
 * order still takes.
 */
export function asDelivery(form: SaleForm, session: Session): SaleForm {
  const { main, details = [] } = form;
  const [orderId, another] = ordersOf(details);
  if (!orderId) {
    if (Number(main.srcType) === BillRecordType.OrderBill) refuse('销售订单不存在');
    return form;
  }
  const order = get('order', orderId, session) as Bill;
  const known = find('sale', main.id, session);
  // What went out changes by another delivery, unless nobody heard of this one yet.
  if (known && known.hashKey !== main.hashKey) refuse('订单发货的单据不能修改');
  if (!known) checkAwaited('order', order);
  if (order.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (order.compId !== (Number(main.compId) || 0)) refuse('客户与订单不符');
  const lines = new Map(orderLines(orderId).map((line) => [line.id, line]));
  const own = goodsSoldOn(known as Bill | undefined);
  for (const line of details) {
    const ordered = lines.get(Number(line.relBillDetId));
    const fits = ordered && !another && lineKey(ordered) === lineKey(line) && amount(line.num) > 0;
    if (!fits) refuse('发货货品与订单不符');
    const { code, flag } = get('dres_style', line.tenantSpuId, session);
    if (flag === -1) refuse(`货品${code}已删除，不能发货`);
    const before = own.filter(({ relId }) => relId === ordered.id).map(({ num }) => num);
    const left = sum([ordered.num, -ordered.deliverNum, ...before]);
    if (amount(line.num) <= left) continue;
    refuse(
      `货品${skuTitle(ordered, session)}只剩${left}件未发货，可能已由其他设备发货，请重新打开订单`,
    );
  }
  return {
    ...form,
    details: details.map(saleLine),
    // What an order has given, its deliveries don't give again.
    giveCoupons: Number(order.form.giveCoupons) === 1 && !hasGivenCoupons(orderId) ? 1 : 0,
    main: {
      ...main,
      ...agreedFor(form, order, session),
      srcType: BillRecordType.OrderBill,
      relBillId: orderId,
    },
  };
}

/** The sales, or purchases, that delivered goods of an order; a supplier's own bill names it too. */
export const deliveriesOf = (orderId: number, except = 0): Bill[] =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE flag = 1 AND id <> ? AND json_extract(data, '$.relBillId') = ?
     AND (kind = 'purchase' OR kind = 'sale' AND json_extract(data, '$.srcType') = ?)`,
    except,
    orderId,
    BillRecordType.OrderBill,
  )
    .map(({ data }) => JSON.parse(data))
    .filter((bill) => !isUnsold(bill));

/** What of an order's deposit its deliveries haven't used. What was paid beyond the order is no deposit. */
export function depositLeft({ id, payMoney, due }: Bill, editedBill = 0) {
  const used = deliveriesOf(id, editedBill).map(({ depositUsed = 0 }) => depositUsed);
  return Math.max(0, sum([Math.min(payMoney, due), ...used.map((money) => -money)]));
}

/** Orders of a customer, or at a supplier, that still wait for their goods, with what is left of their deposits. */
export const openDepositsOf = (
  partyId: number,
  editedBill = 0,
  exceptOrder = 0,
  before = Number.MAX_SAFE_INTEGER,
) =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind IN ('order', 'purchaseOrder') AND flag = 1
     AND json_extract(data, '$.compId') = ? AND ifnull(json_extract(data, '$.doneFlag'), 0) < 2
     AND id <> ? AND id <> ? AND id < ?`,
    partyId,
    editedBill,
    exceptOrder,
    before,
  )
    .map(({ data }) => JSON.parse(data) as Bill)
    .map((order) => {
      const { id, billNo } = order;
      return { id, billNo, money: depositLeft(order, editedBill) };
    })
    .filter(({ money }) => money > 0);

/**
 * What is left of these deposits together. Until the goods have come, or the order is finished, it pays nothing else.
 */
export const openDeposits = (...asked: Parameters<typeof openDepositsOf>) =>
  sum(openDepositsOf(...asked).map(({ money }) => money));

/**
 * The same of the customer in `rec`, for lists that are ordered, narrowed and summed up by it. A `+` makes ids plain
 * numbers: with columns no index on JSON is compared, and all orders would be read for each customer.
 */
export const OPEN_DEPOSITS = `(SELECT ifnull(sum(max(0, min(json_extract(waiting.data, '$.payMoney'),
    json_extract(waiting.data, '$.due')) - (
    SELECT ifnull(sum(json_extract(delivery.data, '$.depositUsed')), 0) FROM rec delivery
    WHERE delivery.flag = 1 AND delivery.kind = 'sale'
    AND json_extract(delivery.data, '$.relBillId') = +waiting.id
    AND json_extract(delivery.data, '$.srcType') = ${BillRecordType.OrderBill}))), 0)
  FROM rec waiting WHERE waiting.kind = 'order' AND waiting.flag = 1
  AND json_extract(waiting.data, '$.compId') = +rec.id
  AND ifnull(json_extract(waiting.data, '$.doneFlag'), 0) < 2)`;

const formOf = (bill: Bill) => ({ ...bill.form, main: bill });

/** What was agreed for an order as a whole, and what its deliveries have left of it. */
export function restOfOrder(order: Bill, session: Session, editedBill = 0) {
  const sales = deliveriesOf(order.id, editedBill);
  const left = (of: (bill: Bill) => number) =>
    Math.max(0, sum([of(order), ...sales.map((sale) => -of(sale))]));
  return {
    favorMoney: left((bill) => favorOf(formOf(bill), session)),
    otherCost: left((bill) => otherCostOf(formOf(bill), session)),
    // A cashier's own favour isn't taken back with the next delivery.
    restMoney: left(({ due, agreedMoney }) => agreedMoney ?? due),
    prepaid: depositLeft(order, editedBill),
  };
}

/**
 * What an order takes off its goods that no delivery has had yet, with the cents by which the shop rounds this one: of
 * the sum that was agreed for it, the last delivery brings what is left. What this one doesn't take off by its own
 * account, another one will.
 */
export function favourLeft(orderId: number, form: SaleForm, session: Session) {
  const order = get('order', orderId, session) as Bill;
  const editedBill = Number(form.main.id) || 0;
  const { restMoney, otherCost } = restOfOrder(order, session, editedBill);
  const open = orderLines(orderId).map(({ num, deliverNum, realPrice }) =>
    times(num - deliverNum, realPrice),
  );
  const own = goodsSoldOn(find('sale', editedBill, session) as Bill | undefined);
  const rounding = roundedGoods(form, session) - linesMoney(form.details ?? [], session);
  const left = sum([...open, linesMoney(own, session), otherCost, rounding, -restMoney]);
  const { agreedMoney } = form.main as Partial<Bill>;
  const taken =
    agreedMoney === undefined
      ? left
      : sum([wholePrice(form, order, session), -amount(agreedMoney)]);
  return Math.max(0, Math.min(left, taken));
}

/** What an order's discount and its fee are for a part of its goods, for whoever is told neither. */
export function portionOf(
  order: Bill,
  { main, details }: Pick<SaleForm, 'details'> & { main: Fields<'id'> },
  session: Session,
) {
  const editedBill = Number(main.id) || 0;
  const { restMoney, otherCost } = restOfOrder(order, session, editedBill);
  const own = linesOf(editedBill);
  const open = orderLines(order.id).map((line) => {
    const before = own.filter(({ relId }) => relId === line.id);
    const now = details.filter(({ relBillDetId }) => Number(relBillDetId) === line.id);
    const isGone = get('dres_style', line.tenantSpuId, session).flag === -1;
    const due = sum([line.num, -line.deliverNum, ...before.map(({ num }) => num)]);
    return { due, left: sum([due, ...now.map(({ num }) => -amount(num))]), isGone, line };
  });
  // Nobody waits for what the shop has deleted.
  const gone = open
    .filter(({ isGone, due }) => isGone && due > 0)
    .map(({ due, line }) => times(due, line.realPrice));
  return portionChange({
    goodsMoney: linesMoney(details, session),
    restMoney: sum([restMoney, ...gone.map((money) => -money)]),
    otherCost,
    isLast: open.every(({ left, isGone }) => isGone || left <= 0),
  });
}

interface Paid {
  due: number;
  /** From the shop's accounts, also what is still to come online, and from others. */
  others: number;
  /** From what the customer has with the shop. */
  principal: number;
}

/**
 * What an order's deposit pays of a delivery: `prepaid`, for which nobody pays in another way. Where credit and recharged
 * money are one purse, the deposit is in there too, and a form may name it as stored money.
 */
export function depositFor(
  { main }: SaleForm,
  { due, others, principal }: Paid,
  editedBill: number,
  session: Session,
) {
  const isOfCustomer = Number(main.srcType) === BillRecordType.OrderBill;
  const order =
    (isOfCustomer && find('order', main.relBillId, session)) ||
    find('purchaseOrder', main.relBillId, session);
  // Who has got the deposit is paid with it, and nobody else.
  const isOthers = order?.compId && order.compId !== Number(main.compId);
  if (!order || isOthers) return {};
  const deposit = depositLeft(order as Bill, editedBill);
  const missing = Math.max(0, sum([due, -others, -principal]));
  const prepaid = Math.min(deposit, missing);
  const fromPurse = keepsDebtApart(session) ? 0 : Math.min(sum([deposit, -prepaid]), principal);
  return { prepaid, depositUsed: sum([prepaid, fromPurse]) };
}

/** What is still to be paid for the goods that an order waits for. */
export function unpaidOf(order: Bill, session: Session) {
  if (order.flag !== 1 || (order.doneFlag ?? ORDER.open) >= ORDER.complete) return 0;
  const { restMoney, prepaid } = restOfOrder(order, session);
  return Math.max(0, sum([restMoney, -prepaid]));
}

/** A customer's orders for which this shop can take more. */
export const unpaidOrders = (custId: number, session: Session) =>
  (records('order', { compId: custId, flag: 1, shopId: session.shopId }, session) as Bill[])
    .map((order) => ({ id: order.id, billNo: order.billNo, money: unpaidOf(order, session) }))
    .filter(({ money }) => money > 0);

/** What the shop has ordered from a supplier and hasn't got yet, with what it has paid for that. */
export const ordersAt = (supplierId: number, session: Session) =>
  (records('purchaseOrder', { compId: supplierId, flag: 1 }, session) as Bill[])
    .filter(({ doneFlag = ORDER.open }) => doneFlag < ORDER.complete)
    .map((order) => ({ id: order.id, billNo: order.billNo, money: depositLeft(order) }));
