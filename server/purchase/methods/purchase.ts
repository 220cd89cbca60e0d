/*
 * Answers the requests for purchase bills and purchase orders: saving, loading, cancelling,
 * checking returns and taking ordered goods into stock. The table at the end ties each request
 * name to a handler, with a rights check around those that save or cancel. A purchase save first
 * picks its path (goods taken in, a bill put aside, a list cut up by supplier, or one whole bill),
 * then prices the lines and hands each bill to saveBill. Bills cut from one list share a matchKey,
 * by which a repeated save finds them again. Loads end in veiled, which drops money for those who
 * may not see purchase prices.
 */
import { BillRecordType } from '../../../src/bill/BillRecordType';
import type { SaleForm, SaleFormLine } from '../../../src/bill/saleForm';
import { times } from '../../../src/core/numbers/DecimalMath';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { cancel, cancelBill, saveBill } from '../../bill/bill';
import { linesOf } from '../../bill/billLines';
import { billList, seenBill } from '../../bill/billList';
import { allowBill, allowNewBill } from '../../bill/readBill';
import { fullBill } from '../../bill/saleBill';
import { canTell, checkTakenBack, costThere, isUntold, toHeadOffice } from '../../chain/sentBack';
import { isTakingIn, takeInDistribution } from '../../chain/takeInDistribution';
import type { Bill } from '../../core/billKinds';
import type { Common, Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, isEdit, maySee, type Right } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { withoutMoney } from '../../core/people/withoutMoney';
import { amount, sum } from '../../core/records/amounts';
import { value } from '../../core/records/db';
import { groupedBy } from '../../core/records/groupedBy';
import { once } from '../../core/records/once';
import { dateText, find, get, records, roundMoney } from '../../core/records/record';
import { askToBringBack } from '../../goods/deletedGoods';
import { styleOf } from '../../goods/styles';
import { checkAwaited } from '../../orders/deliveries';
import { portionOf, restOfOrder } from '../../orders/orderDeliveries';
import { closeOrder, fullOrder } from '../../orders/orders';
import type { Sku } from '../../stock/openGoods';
import { sentBackOf } from '../boughtLine';
import { checkSuggested } from '../checkSuggested';
import { broughtPrice, bySender, supplierOf } from '../lastBrought';
import { purchaseDue, withPrices } from '../purchaseSteps';
import { sharePurchase } from '../sharePurchase';

const { purchase, purchaseOrder } = Features;

/**
 * A missing form or srcType gives NaN, which equals no bill type, so the answer is then false.
 */
const isDelivery = ({ srcType }: Fields<'srcType'> = {}) =>
  Number(srcType) === BillRecordType.OrderBill;

/**
 * Picks the right that a save needs from what the form says and from what is already stored. Goods
 * being taken in come first, since they need a right of their own whether the bill is new or not.
 */
const purchaseRight: Right = (form, session) => {
  const { main } = form;
  if (isTakingIn(main)) return purchase.chainSaleGoods;
  // A suspended bill that is taken up again is still a new one.
  const old = find('purchase', main?.id, session);
  // The stored bill must be a delivery too: putting that srcType on an ordinary bill doesn't
  // exchange the update right for the delivery right.
  if (isDelivery(main) && (!old || isDelivery(old))) return purchaseOrder.delivery;
  return isEdit(form, old?.id, session) ? purchase.update : purchase.add;
};

const orderRight: Right = (form, session) => {
  const old = find('purchaseOrder', form.main?.id, session);
  return purchaseOrder[isEdit(form, old?.id, session) ? 'edit' : 'add'];
};

/** The lines of each supplier: of one that they name, or else of who brings such goods. */
function bySupplier<Goods extends SaleFormLine>(
  details: Goods[],
  session: Session,
  { namedBy, renewed }: { namedBy?: (line: Goods) => number; renewed?: number[] } = {},
) {
  // A Map keeps the order in which suppliers first turn up. Lines A, B, C of suppliers 7, 9, 7
  // give [7, [A, C]] and [9, [B]], so the first group belongs to the supplier of the first line.
  const groups = new Map<number, Goods[]>();
  for (const line of details) {
    // A named supplier of 0 or NaN counts as none, and the line then goes to bySender, which may
    // divide it among several suppliers.
    const named = namedBy?.(line);
    const own = named ? [[named, line] as const] : bySender(line, session, renewed);
    for (const [compId, part] of own) {
      groups.set(compId, [...(groups.get(compId) ?? []), part]);
    }
  }
  return [...groups];
}

/** The bills of a save that nobody heard of. */
function savedWith({ id, hashKey }: Fields<'id' | 'hashKey'>, session: Session): Bill[] {
  const known = find('purchase', id, session) as Bill | undefined;
  // For a bill cut from a list the key to compare is matchKey, as its own hashKey has more
  // appended. Another key means an ordinary change and not a repeated save, so there is nothing to
  // replace.
  if (!known || (known.matchKey ?? known.hashKey) !== hashKey) return [];
  if (!known.matchKey) return [known];
  const bills = records('purchase', { matchKey: known.matchKey, flag: 1 }, session) as Bill[];
  // Whoever opened one of them to change it meant that one: the list may not go over it unseen.
  const changed = bills.find((bill) => !String(bill.hashKey).startsWith(hashKey));
  if (changed) refuse(`单据${changed.billNo}已单独修改，请分别打开修改`);
  return bills;
}

/**
 * Nobody orders from a supplier whom the shop has stopped. But who may not know the suppliers can't choose another one,
 * and what goes back goes to who sent it.
 */
function checkInUse(suppId: number, { tenantSpuId, num }: SaleFormLine, session: Session) {
  // Only a flag of 0 counts as stopped; a supplier without a record passes.
  const isStopped = find('sc_org_supp', suppId, session)?.flag === 0;
  if (isStopped && amount(num) > 0 && maySee(Generals.provider, session)) {
    refuse(`货品${styleOf(tenantSpuId, session)?.code}的供应商已停用，请选择供应商`);
  }
}

/** The goods of several suppliers come as one list, and each is owed his share. */
const saveMatched = once((given, session) => {
  const form = withPrices('purchase', given as SaleForm, session);
  const { id, ver, ...main } = form.main;
  // These amounts stand for the whole list, and nothing here divides them among the bills.
  if (amount(main.favorMoney) || amount(main.otherCost)) {
    refuse('自动匹配供应商时不能有优惠和其他费用');
  }
  // Keyed by supplier, so that a repeated save writes over the bill of the same supplier instead
  // of adding a second one.
  const former = new Map(savedWith(form.main, session).map((bill) => [bill.compId, bill]));
  const renewed = [...former.values()].map((bill) => bill.id);
  const groups = bySupplier(form.details, session, { renewed });
  // Every group is checked before the first bill is saved. A supplier who already has a bill from
  // this list isn't checked for being stopped.
  for (const [suppId, lines] of groups) {
    const code = styleOf(lines[0].tenantSpuId, session)?.code;
    if (!suppId) refuse(`货品${code}没有供应商，不能自动匹配`);
    if (!former.has(suppId)) for (const line of lines) checkInUse(suppId, line, session);
  }
  const replies = groups.map(([compId, details], index) => {
    // Payments, specials and the suspended bill belong to the list as a whole, so they are cleared
    // here; otherwise each bill would carry them again.
    const own = { ...form, details, payways: [], specials: [], pendId: undefined };
    const bill = former.get(compId);
    // What is still in the map after the loop are bills of suppliers who no longer have lines in
    // the list; those are cancelled below.
    former.delete(compId);
    // The id and ver of the form were taken out of main, so a bill has them only if it replaces a
    // former one. With key k, id 12, ver 3 and supplier 7 the hashKey is "k 12 3 7": different for
    // each supplier, yet still starting with k, as savedWith requires.
    return saveBill('purchase', 'matchKey')(
      {
        ...own,
        // The first bill takes the place of a suspended one.
        ...(!index && { pendId: form.pendId }),
        main: {
          ...main,
          ...(bill && { id: bill.id, ver: bill.ver }),
          // Goods of another supplier may have come since a save that nobody heard of.
          hashKey: [main.hashKey, id, ver, compId].join(' '),
          matchKey: main.hashKey,
          copyOf: id,
          compId,
          totalNum: sum(details.map(({ num }) => amount(num))),
          totalMoney: purchaseDue(own, session),
        },
      },
      session,
    ) as { val: number };
  });
  for (const bill of former.values()) cancelBill('purchase', bill.id, session);
  // The reply is that of the first bill, with all ids added, such as "31,32".
  return { ...replies[0], ids: replies.map(({ val }) => val).join() };
});

/** One bill of one supplier, also where the same list was cut into several before. */
const saveWhole = once((form, session) => {
  const former = savedWith(form.main, session);
  // An ordinary change keeps the stored matchKey, so savedWith can still tell that this bill of
  // the group was changed alone. When the whole group is replaced by one bill, the key is dropped.
  const matchKey = former.length ? undefined : find('purchase', form.main.id, session)?.matchKey;
  const main = { ...form.main, matchKey };
  const reply = saveBill('purchase', 'matchKey')({ ...form, main }, session) as { val: number };
  // The new bill is saved first. If 31 and 32 came from the list and the reply is 31, only 32 is
  // cancelled.
  for (const { id } of former) if (id !== reply.val) cancelBill('purchase', id, session);
  return reply;
});

const savePurchase: HandlerOf<'vx-rofa-savePurchaseBill'> = writing((given, session) => {
  if (!given.main) refuse('单据内容不完整');
  const form = given as SaleForm & Common & { main: Fields<'autoMatchSuppFlag' | 'partnerBillId'> };
  if (isTakingIn(form.main)) return takeInDistribution(form, session);
  // What is put aside keeps its prices for whoever takes it up.
  if (Number(form.isPend) === 1) {
    return saveBill('purchase')(withPrices('purchase', form, session), session);
  }
  // Goods already on the stored bill aren't asked about again: with 5 stored and 5 and 8 bought,
  // only 8 is passed on. Lines that go back are left out as well.
  const had = linesOf(Number(form.main.id) || 0).map(({ tenantSpuId }) => tenantSpuId);
  const bought = (form.details ?? []).filter(({ num }) => amount(num) > 0);
  askToBringBack(
    bought.map(({ tenantSpuId }) => Number(tenantSpuId)).filter((id) => !had.includes(id)),
    form,
    session,
  );
  // A delivery is never cut up by supplier.
  const isMatched = Number(form.main.autoMatchSuppFlag) === 1 && !isDelivery(form.main);
  return (isMatched ? saveMatched : saveWhole)(form, session);
});

interface SuggestedLine extends SaleFormLine {
  compId?: number;
}

/**
 * Sets both prices to the cost at the supplier and works out the money anew. It keeps the sign of
 * the count: -2 pieces at 12.5 make -25.
 */
const atCostThere = (lines: SuggestedLine[], compId: number, session: Session) =>
  lines.map((line) => {
    const price = costThere(line, { compId }, session);
    return { ...line, price, realPrice: price, money: times(price, line.num) };
  });

/** Goods from a list of suggestions: one bill for each supplier that a line names. */
const saveBatch = (kind: 'purchase' | 'purchaseOrder'): Handler =>
  once((form, session) => {
    const { main, details = [], hashKey } = form;
    const lines = bySupplier(details, session, {
      namedBy: (line: SuggestedLine) => Number(line.compId),
    });
    // All suppliers are checked before any bill is saved.
    for (const [suppId, own] of lines) for (const line of own) checkInUse(suppId, line, session);
    if (!lines.length) refuse('请选择货品');
    checkSuggested(form, session);
    const found = lines.map(([compId, given], index) => {
      // The index is added to this key below, so the bills of one request get different hash keys,
      // such as "k 0" and "k 1".
      const key = main.hashKey ?? hashKey;
      // Whoever sent the goods from books of his own gets them back there, too, for what he was paid.
      const isBack = given.every(({ num }) => amount(num) < 0);
      // One line with a count of zero or more makes the bill no return, and the given prices stay.
      const paid = isBack ? atCostThere(given, compId, session) : given;
      // This object is compared by identity below: toHeadOffice giving back anything but this very
      // object marks the return as one to be told.
      const back = { main: { compId }, details: paid };
      // What the head office takes gets another kind.
      const isTold = isBack && (toHeadOffice(back, session) !== back || canTell(back, session));
      const own = isTold ? paid : given;
      // The order of the spreads matters: a date in the form replaces today's, while supplier,
      // kind, key and count are set after main and replace what the form says.
      const bill = {
        isPend: 0,
        details: own,
        payways: [],
        fin: { balance: 0 },
        main: {
          proDate: dateText(),
          ...main,
          compId,
          ...(isTold && { srcType: BillRecordType.WrReturn }),
          hashKey: `${key} ${index}`,
          totalNum: sum(own.map(({ num }) => amount(num))),
        },
      } as unknown as SaleForm;
      // Prices come first, because the sum due is worked out from the priced bill.
      const priced = withPrices(kind, bill, session);
      const totalMoney = purchaseDue(priced, session);
      return saveBill(kind)({ ...priced, main: { ...priced.main, totalMoney } }, session);
    });
    return { rows: found };
  });

const veiled = (bill: ReturnType<typeof fullBill>, session: Session) =>
  maySee(Generals.purprice, session) ? bill : withoutMoney(bill);

function loadPurchase(kind: 'purchase' | 'purchaseOrder'): Handler {
  return ({ id }, session) => {
    const bill = fullBill(seenBill(kind, id, session), session);
    // The comparison num >= 0 is made first and its result compared with isBought, so a zero line
    // counts as bought. Counts of 5 and -2 give purNum 5 and, with the sign turned, backNum 2.
    const of = (field: 'num' | 'money', isBought: boolean) =>
      sum(bill.details.filter(({ num }) => num >= 0 === isBought).map((line) => line[field]));
    const sums = {
      purNum: of('num', true),
      purMoney: of('money', true),
      backNum: -of('num', false),
      backMoney: -of('money', false),
    };
    const back = groupedBy(sentBackOf(bill.main.id), ({ line }) => line);
    const details = bill.details.map((line) => ({
      ...line,
      returnNum: sum((back.get(line.id) ?? []).map(({ num }) => num)),
    }));
    // The veil comes last so that it is applied to the added sums too.
    return veiled({ ...bill, main: { ...bill.main, ...sums }, details }, session);
  };
}

const loadOrder: HandlerOf<'vx-rofa-loadPurchaseOrderDetails'> = ({ id }, session) =>
  veiled(fullOrder('purchaseOrder', id, session), session);

/** The same for who takes goods of it in, with what is left of its sum and of its deposit. */
const undelivered: HandlerOf<'vx-rofa-loadPurchaseUnDeliveryData'> = ({ id }, session) => {
  const order = fullOrder('purchaseOrder', id, session);
  const saved = get('purchaseOrder', id, session) as Bill;
  checkAwaited('purchaseOrder', saved);
  // What is left replaces fields of the same name in the order's main.
  return veiled({ ...order, main: { ...order.main, ...restOfOrder(saved, session) } }, session);
};

/** Which pieces go back to a supplier that never delivered them, and what they are worth there. */
const checkSentBack: HandlerOf<'vx-rofa-checkAllGoodPurchageNum'> = (
  { details = [] },
  session,
) => ({
  rows: details.map((line: Sku & { num: number } & Record<string, number>) => {
    // Without the right to see purchase prices this stays undefined, and the reply then has no
    // paidPrice at all.
    const paidPrice = maySee(Generals.purprice, session)
      ? broughtPrice(line, session, line.compId)
      : undefined;
    const suppId = Number(line.compId) || supplierOf(line, session);
    // Earlier returns are negative lines and lower the sum: 10 bought and 3 sent back leave 7, so
    // sending back 8 sets overFlag. If detIdNotEq names a line, the returns on its bill are left
    // out, so a return being changed doesn't count against itself. IS matters where no such line
    // exists: with = the null would drop all negative lines. No rows at all give null, hence the
    // 0.
    const purNum =
      value(
        `SELECT sum(num) FROM line WHERE unitId = ? AND tenantSpuId = ? AND kind = 'purchase'
         AND flag = 1 AND colorId = ? AND sizeId = ? AND compId = ?
         AND NOT (num < 0 AND bill IS (SELECT bill FROM line WHERE id = ?))`,
        session.unitId,
        Number(line.tenantSpuId),
        Number(line.colorId),
        Number(line.sizeId),
        suppId,
        Number(line.detIdNotEq) || 0,
      ) ?? 0;
    return {
      ...line,
      purNum,
      overFlag: -Number(line.num) > purNum,
      ...(paidPrice !== undefined && { paidPrice }),
      ...(maySee(Generals.provider, session) && { suppId }),
    };
  }),
});

/** Each time is a purchase of its own, so there is none to go on with. */
const storageInfo: Handler<Fields<'list' | 'id' | 'val'>> = (form, session) => {
  const id = form.list ?? form.id ?? form.val;
  const { main } = fullOrder('purchaseOrder', id, session);
  const { id: relBillId, ver: relBillVer, billNo: relBillNo, compId, ownerId, shopId } = main;
  // The order's id goes out as relBillId, the field by which store finds the order again.
  return { main: { relBillId, relBillVer, relBillNo, compId, ownerId, shopId }, details: [] };
};

const store: HandlerOf<'vx-rofa-orderStorage'> = once((form, session) => {
  const { main, details = [] } = form;
  // Goods and prices are taken from the order's stored lines; the form only says which line and
  // how many.
  const lines = new Map(linesOf(Number(main.relBillId)).map((line) => [line.id, line]));
  const wanted: SaleFormLine[] = details.flatMap(({ relBillDetId, num }: SaleFormLine) => {
    const line = lines.get(Number(relBillDetId));
    // Lines that aren't on this order, or have no positive count, are passed over; the save is
    // refused only if none remain.
    if (!line || amount(num) <= 0) return [];
    const { tenantSpuId, colorId, sizeId, price, realPrice } = line;
    const money = roundMoney(amount(num) * realPrice);
    const sku = { tenantSpuId, colorId, sizeId, num: amount(num) };
    return { relBillDetId, ...sku, price, realPrice, money };
  });
  if (!wanted.length) refuse('请填写入库数量');
  askToBringBack(
    wanted.map(({ tenantSpuId }) => tenantSpuId),
    form,
    session,
  );
  const bill = { details: wanted, payways: [], fin: { balance: 0 }, isPend: 0 };
  const order = get('purchaseOrder', main.relBillId, session) as Bill;
  const portion = portionOf(order, { main, details: wanted }, session);
  // This srcType is what isDelivery looks for, so a later change to the bill asks for the delivery
  // right. The portion comes last and replaces what main says.
  const head = { ...main, srcType: BillRecordType.OrderBill, ...portion };
  const totalMoney = purchaseDue({ ...bill, main: head }, session);
  return saveBill('purchase')({ ...bill, main: { ...head, totalMoney } }, session);
});

export default {
  'vx-rofa-savePurchaseBill': allowBill('purchase', purchaseRight, savePurchase),
  'vx-rofa-savePurchaseBillBatch': allowNewBill('purchase', purchase.add, saveBatch('purchase')),
  'vx-trade-purBill-findBill': billList('purchase'),
  'vx-rofa-loadOrderDetail': loadPurchase('purchase'),
  'vx-rofa-cancelPurchaseBill': allow(purchase.invalidate, cancel('purchase')),
  'vx-rofa-checkAllGoodPurchageNum': checkSentBack,
  'vx-rofa-chainPurRefundVerify': (form, session) => {
    // The check runs on the form as toHeadOffice gives it, but untoldFlag is worked out from the
    // form as it came.
    checkTakenBack(toHeadOffice(form, session), session);
    return { val: true, untoldFlag: isUntold(form, session) ? 1 : 0 };
  },
  'vx-rofa-loadSharePurchaseBillInfo': allow(purchase.purchaseShare, sharePurchase),

  'vx-rofa-savePurchaseOrder': allowBill('purchaseOrder', orderRight, saveBill('purchaseOrder')),
  'vx-rofa-savePurchaseOrderBillBatch': allowNewBill(
    'purchaseOrder',
    purchaseOrder.add,
    saveBatch('purchaseOrder'),
  ),
  'vx-rofa-loadPurOrderBills': billList('purchaseOrder', {
    sum: ['totalMoney', 'totalNum', 'payMoney', 'diffNum'],
  }),
  'vx-rofa-loadPurOrderDetail': loadPurchase('purchaseOrder'),
  'vx-rofa-loadPurchaseOrderDetails': loadOrder,
  'vx-rofa-loadPurchaseUnDeliveryData': undelivered,
  'vx-rofa-loadOrderStorageInfo': storageInfo,
  'vx-rofa-orderStorage': allowNewBill('purchase', purchaseOrder.delivery, store),
  'vx-rofa-purchaseOrderDone': allow(purchaseOrder.done, closeOrder('purchaseOrder')),
  'vx-rofa-purchaseOrderCancellation': allow(purchaseOrder.invalidate, cancel('purchaseOrder')),
} satisfies Handlers;
