/*
 * Moves goods between shops and sets a shop's stock right after counting. Transfers and check
 * plans both carry a state, and the ledger flows posted under the record's id follow from that
 * state. Each post has to replace what the same record posted before: a receipt posts the sender's
 * flows again, and an undone step posts an empty list. A check plan gathers check bills while it
 * is open; processing it posts the differences from the books and keeps them as its result, which
 * a rollback clears.
 */
import { Features } from '../../src/core/Features';
import { amount } from '../amounts';
import { checkVersion, guardStock, nextBillNo } from '../bill';
import { checkShops, notBeforeAllowed, ofSeenShops } from '../billList';
import { withCaptions } from '../captions';
import { rows } from '../db';
import { type Flow, post, stockFlows, total } from '../ledger';
import { once } from '../once';
import {
  dateText,
  find,
  get,
  insert,
  listRecords,
  ownFields,
  type Rec,
  records,
  roundMoney,
  update,
} from '../record';
import { addOrEdit, allow } from '../rights';
import { detailRows } from '../saleBill';
import { type Form, type Handler, refuse, type Session } from '../session';
import { shareStyle } from '../styleShops';
import { maySeeTransferPrices, openFields } from '../transferPrices';

const { transferOut, transferIn, check } = Features;

/**
 * Transfers and check bills share this shape. Price and money are optional because lines made from
 * the stock books in countedStock have neither.
 */
interface StockLine {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  commitNum: number;
  price?: number;
  money?: number;
}

/**
 * Rounds once, on the finished sum, so that rounding errors of single lines don't add up.
 */
const sumOf = (lines: StockLine[], field: 'commitNum' | 'money') =>
  roundMoney(lines.reduce((sum, line) => sum + amount(line[field]), 0));

/**
 * Gives lines the id, num and shopId that detailRows works with, numbered from 1. The line itself
 * is spread last, so values it already has win over these.
 */
const shownLines = (lines: StockLine[], shopId: number, session: Session) =>
  withCaptions(
    detailRows(
      lines.map((line, index) => ({
        id: index + 1,
        num: line.commitNum,
        shopId,
        ...line,
      })) as never,
      session,
    ),
    session,
  );

/**
 * Tells goods apart by style, colour and size. A missing colour or size counts as 0, as it does in
 * the ledger, so style 12 without colour in size 3 is '12_0_3' on a bill and in the books alike.
 */
const keyOf = ({ tenantSpuId, colorId, sizeId }: StockLine) =>
  [tenantSpuId, Number(colorId) || 0, Number(sizeId) || 0].join('_');

// --- Transfers between shops -------------------------------------------------------------------

const TRANSFER = { sent: 1, received: 2, cancelled: -1, rolledBack: -2 } as const;

/** A transfer leaves the sender when it is saved and reaches the other shop when it is received. */
function transferFlows({ shopId, otherShopId, flag, billDetails }: Rec): Flow[] {
  const sent = stockFlows(billDetails, shopId, -1);
  if (flag === TRANSFER.sent) return sent;
  // For 5 pieces from shop 1 to shop 2, sent gives -5 in shop 1, and received gives -5 in shop 1
  // and +5 in shop 2. Cancelled and rolled back give no flows, which leaves the goods with the
  // sender.
  return flag === TRANSFER.received ? [...sent, ...stockFlows(billDetails, otherShopId, 1)] : [];
}

function setTransfer(transfer: Rec, fields: Form, session: Session) {
  const { shopId, otherShopId, billDetails } = transfer;
  // Both shops are guarded because a change of state can move stock on either side: a receipt adds
  // to the other shop and a rollback takes it away again. The update and the post run inside both
  // guards.
  return guardStock(shopId, billDetails, session, () =>
    guardStock(otherShopId, billDetails, session, () => {
      const changed = update('transfer', transfer.id, fields, session);
      // The flows must come from the changed record, since the old one still has the former state
      // and lines.
      post(changed.id, changed.bizDate, transferFlows(changed));
      return changed;
    }),
  );
}

/** Whoever doesn't see what a transfer is worth changes it without touching its prices. */
function withFormerPrices(lines: StockLine[], transfer: Rec | undefined): StockLine[] {
  const former = new Map(
    ((transfer?.billDetails ?? []) as StockLine[]).map((line) => [keyOf(line), line.price]),
  );
  return lines.map((line) => {
    // The former price wins over the one in the form: with 20 before and 3 pieces now, money
    // becomes 60 whatever the form says. Goods that are new to the transfer have no former price
    // and take the form's.
    const price = amount(former.get(keyOf(line)) ?? line.price);
    return { ...line, price, money: roundMoney(price * amount(line.commitNum)) };
  });
}

const saveTransfer: Handler = (form, session) => {
  const { id, ver } = form;
  // Decides further down whether a transfer is changed or a new one is inserted.
  const old = find('transfer', id, session);
  const asked = (form.billDetails ?? []) as StockLine[];
  const lines = maySeeTransferPrices(session) ? asked : withFormerPrices(asked, old);
  const target =
    find('shop', form.otherShopId, session) ?? refuse('没有选择接收门店，不允许保存！');
  const shopId = Number(form.shopId) || session.shopId;
  if (target.id === shopId) refuse('接收门店不能是本店');
  if (!lines.length || lines.some(({ commitNum }) => amount(commitNum) <= 0))
    refuse('货品不能为空');
  const bizDate = String(form.bizDate || dateText()).slice(0, 10);
  const { id: _id, ...given } = ownFields(form);
  // Fields after the spread override the form, so state, totals and the receiving shop are set
  // here and can't be handed in. The totals are taken from the lines after their prices have been
  // settled.
  const fields = {
    ...given,
    shopId,
    otherShopId: target.id,
    bizDate,
    deliver: Number(given.deliver) || session.userId,
    flag: TRANSFER.sent,
    totalNum: sumOf(lines, 'commitNum'),
    totalMoney: sumOf(lines, 'money'),
    billDetails: lines,
  };
  // Comes before styles are shared and anything is saved, so that a refused version stops the
  // whole save.
  if (old) checkVersion(old, ver);
  // The receiving shop must have the styles it is sent. The set handles a style once even if it
  // appears in several colours and sizes.
  for (const styleId of new Set(lines.map(({ tenantSpuId }) => tenantSpuId))) {
    shareStyle(get('dres_style', styleId, session), [target.id], session);
  }
  // A new transfer guards the sender alone, because in the sent state it touches no other stock.
  // Only this branch draws a bill number; a changed transfer keeps its own.
  const saved = old
    ? setTransfer(old, fields, session)
    : guardStock(shopId, lines, session, () => {
        const billNo = nextBillNo('DB', bizDate, session);
        const added = insert('transfer', { ...fields, billNo }, session);
        post(added.id, bizDate, transferFlows(added));
        return added;
      });
  return { val: saved.id, billNo: saved.billNo, ver: saved.ver };
};

/** One step in the life of a transfer, taken by the shop whose turn it is. */
const moveOn = (from: number, to: number, side: 'shopId' | 'otherShopId'): Handler =>
  once(({ id, receiver }, session) => {
    const transfer = get('transfer', id, session);
    // Makes each step happen once: after a receipt the flag is 2, so a second receipt, which
    // expects 1, is refused.
    if (transfer.flag !== from) refuse('单据状态已改变，请刷新后再试');
    if (transfer[side] !== session.shopId) refuse('请切换到对应门店后再操作');
    // The receiver is written only if one is named, so that a step without one doesn't overwrite
    // the field.
    const fields = { flag: to, ...(receiver && { receiver }) };
    return { val: setTransfer(transfer, fields, session).id };
  });

const INCOMING = 2;

/** Either side sees the record as its own: `shopId` is the shop that asks about it. */
const seenBy = (isIncoming: boolean) => (transfer: Rec) => {
  // The lines are left out here; loadTransfer adds them again with captions. A transfer from shop
  // 1 to shop 2, seen as incoming, has shopId 2 and otherShopId 1.
  const { billDetails: _lines, ...head } = transfer;
  if (!isIncoming) return head;
  return {
    ...head,
    shopId: transfer.otherShopId,
    otherShopId: transfer.shopId,
    outBillNo: transfer.billNo,
  };
};

/**
 * Comes to '1,2,-1,-2', the comma form in which the list filter takes several flags.
 */
const EVERY_STATE = Object.values(TRANSFER).join();

/** Whether a transfer has one of these goods among its lines. */
const HAS_GOODS = `EXISTS (SELECT 1 FROM json_each(data, '$.billDetails') line
  WHERE json_extract(line.value, '$.tenantSpuId') = ?)`;

const listTransfers: Handler = (given, session) => {
  const form = ofSeenShops(given, session);
  const isIncoming = Number(form.inOutType) === INCOMING;
  const { shopId, otherShopId, bizDateS, bizDateE, flagIn, ...asked } = form;
  // Records are stored from the sender's side, so for incoming transfers the two shop filters
  // change places, the reverse of what seenBy does to the rows. Without flagIn the list shows sent
  // and received transfers, but a search by id finds one in whatever state it is.
  const filters = {
    ...asked,
    flag: flagIn || (form.id ? EVERY_STATE : `${TRANSFER.sent},${TRANSFER.received}`),
    shopId: isIncoming ? otherShopId : shopId,
    otherShopId: isIncoming ? shopId : otherShopId,
    bizDateGte: notBeforeAllowed(bizDateS, session),
    bizDateLte: bizDateE,
  };
  const found = listRecords('transfer', filters, session, {
    orderBy: 'billNo desc',
    sum: ['totalNum', 'totalMoney'],
    ofShop: true,
    search: ['billNo', 'shopId', 'otherShopId', 'deliver', 'receiver', 'rem'],
    ignore: ['inOutType', 'status', 'tenantSpuId'],
    optional: ['otherShopId', 'deliver', 'receiver'],
    // The style is no field of the transfer but lies in its lines. It is therefore ignored as a
    // plain filter and turned into a condition of its own, and only for a positive number.
    conditions: ({ tenantSpuId }) =>
      Number(tenantSpuId) > 0 ? [[HAS_GOODS, Number(tenantSpuId)]] : [],
    each: (transfer) => openFields(seenBy(isIncoming)(transfer), session),
  });
  // The sums go through openFields like the rows, because totalMoney tells what transfers are
  // worth just as a row does.
  return { ...found, sum: openFields(found.sum, session) };
};

const loadTransfer: Handler = ({ id }, session) => {
  const transfer = get('transfer', id, session);
  checkShops([transfer.shopId, transfer.otherShopId], session);
  const isIncoming = transfer.otherShopId === session.shopId;
  // Captions are added after the sides have been swapped, so that they fit the shop ids the caller
  // gets.
  const [head] = withCaptions([seenBy(isIncoming)(transfer) as Rec], session);
  const lines = shownLines(transfer.billDetails, transfer.shopId, session);
  return {
    ...openFields(head, session),
    billDetails: lines.map((line) => openFields(line, session)),
  };
};

// --- Stock checks ------------------------------------------------------------------------------

const PLAN = { open: 1, processed: 2, cancelled: -1 } as const;
/**
 * With this checkType goods that nobody counted stay as they are; with another one they count as 0
 * if they lie in the plan's scope.
 */
const ONLY_COUNTED = 5;

const savePlan: Handler = (form, session) => {
  // A plan starts open and without differences whatever the form holds, since these fields follow
  // the spread. copyPlan relies on that when it passes on a plan that was already processed.
  const plan = {
    ...ownFields(form),
    id: 0,
    shopId: Number(form.shopId) || session.shopId,
    checkType: Number(form.checkType ?? 0),
    proDate: dateText(),
    hasDiff: 0,
    diffNum: 0,
    flag: PLAN.open,
    billNo: nextBillNo('PD', dateText(), session),
  };
  return { val: insert('checkPlan', plan, session).id, billNo: plan.billNo };
};

/**
 * Fetches a plan only if it is in the state the caller needs, which is the processed one for a
 * rollback.
 */
const openPlan = (id: unknown, state: number, session: Session) => {
  const plan = get('checkPlan', id, session);
  if (plan.flag !== state) refuse('盘点计划状态已改变，请刷新后再试');
  return plan;
};

const saveCheck: Handler = (form, session) => {
  const plan = openPlan(form.planId, PLAN.open, session);
  const lines = (form.billDetails ?? []) as StockLine[];
  if (!lines.length) refuse('货品不能为空');
  // The shop comes from the plan and not from the form, because countedStock compares all bills of
  // a plan with the books of the plan's shop.
  const fields = {
    ...ownFields(form),
    planId: plan.id,
    shopId: plan.shopId,
    totalNum: sumOf(lines, 'commitNum'),
    proDate: dateText(),
  };
  const old = find('checkBill', form.id, session);
  const billNo = old?.billNo ?? nextBillNo('PC', dateText(), session);
  const saved = old
    ? update('checkBill', old.id, fields, session)
    : insert('checkBill', { ...fields, id: 0, billNo }, session);
  return { val: saved.id, billNo, ver: saved.ver };
};

const isInScope = (plan: Rec, style: Rec | undefined) =>
  (
    [
      ['spuClassIds', 'classId'],
      ['spuBrandIds', 'brandId'],
      ['spuSuppIds', 'suppId'],
      ['spuSeasonIds', 'season'],
    ] as const
  ).every(([scope, field]) => {
    // A scope may be a list, a comma text or a mixture: [3, '4,5'] becomes '3', '4', '5'. An empty
    // scope sets no limit. A style without a value counts as '0', so it is in a limited scope only
    // if that names 0.
    const ids = [plan[scope] ?? []]
      .flat()
      .flatMap((part) => String(part).split(','))
      .filter(Boolean);
    return !ids.length || ids.includes(String(style?.[field] ?? 0));
  });

/** What was counted under a plan beside what the shop's books say. */
export function countedStock(plan: Rec, session: Session) {
  const counted = new Map<string, StockLine>();
  for (const { billDetails } of records('checkBill', { planId: plan.id }, session)) {
    for (const line of billDetails as StockLine[]) {
      const known = counted.get(keyOf(line));
      // The same goods on several bills add up: 3 on one and 4 on another make 7. Other fields are
      // those of the line read last.
      counted.set(keyOf(line), {
        ...line,
        commitNum: amount(line.commitNum) + (known?.commitNum ?? 0),
      });
    }
  }
  if (plan.checkType !== ONLY_COUNTED) {
    // Whatever lies in the plan's scope and nobody found is gone.
    const books = rows<{ b: number; c: number; d: number }>(
      "SELECT b, c, d FROM total WHERE what = 'stock' AND a = ? AND num <> 0",
      plan.shopId,
    );
    for (const { b: tenantSpuId, c: colorId, d: sizeId } of books) {
      const line = { tenantSpuId, colorId, sizeId, commitNum: 0 };
      const isCounted = counted.has(keyOf(line));
      // The style is looked up only for goods not yet counted. A line added here has 0 pieces, so
      // 6 in the books become a difference of -6.
      if (!isCounted && isInScope(plan, find('dres_style', tenantSpuId, session))) {
        counted.set(keyOf(line), line);
      }
    }
  }
  return [...counted.values()].map((line) => {
    const { tenantSpuId, colorId, sizeId, commitNum } = line;
    // Read from the books at the moment of the call, so the differences of an open plan move with
    // every sale or transfer until it is processed.
    const stockNum = total(
      'stock',
      plan.shopId,
      tenantSpuId,
      Number(colorId) || 0,
      Number(sizeId) || 0,
    );
    return { ...line, stockNum, diffNum: roundMoney(commitNum - stockNum) };
  });
}

/** Makes the shop's stock what was counted. */
const processPlan: Handler = ({ id, bizDate }, session) => {
  const plan = openPlan(id, PLAN.open, session);
  const counted = countedStock(plan, session);
  // Posting the difference brings the books to the count: 10 in the books and 7 counted give -3,
  // and 10 - 3 is 7. The count must therefore be compared before anything is posted.
  const flows = counted.map(({ tenantSpuId, colorId, sizeId, diffNum }) => ({
    what: 'stock' as const,
    a: plan.shopId,
    b: tenantSpuId,
    c: Number(colorId) || 0,
    d: Number(sizeId) || 0,
    num: diffNum,
  }));
  post(plan.id, String(bizDate || dateText()).slice(0, 10), flows);
  const diffNum = roundMoney(counted.reduce((sum, line) => sum + line.diffNum, 0));
  // Looks at single lines, because differences can cancel out: +3 and -3 give a diffNum of 0 but
  // still a hasDiff of 1.
  const hasDiff = counted.some((line) => line.diffNum) ? 1 : 2;
  // The result is stored because the books now agree with the count, and working it out again
  // would show no differences.
  update(
    'checkPlan',
    plan.id,
    { flag: PLAN.processed, diffNum, hasDiff, result: counted },
    session,
  );
  return { val: plan.id };
};

const rollBackPlan: Handler = ({ id }, session) => {
  const plan = openPlan(id, PLAN.processed, session);
  // An empty list takes back the flows of the plan, so the stock is again what it was without the
  // check.
  post(plan.id, plan.proDate, []);
  // Without a stored result the differences are computed afresh from the bills and the current
  // books.
  const fields = { flag: PLAN.open, diffNum: 0, hasDiff: 0, result: null };
  return { val: update('checkPlan', plan.id, fields, session).id };
};

const cancelPlan: Handler = ({ id }, session) => {
  const plan = openPlan(id, PLAN.open, session);
  return { val: update('checkPlan', plan.id, { flag: PLAN.cancelled }, session).id };
};

const copyPlan: Handler = ({ id }, session) => {
  const { billNo: _no, id: _id, ...plan } = get('checkPlan', id, session);
  const saved = savePlan(plan, session) as { val: number };
  for (const bill of records('checkBill', { planId: id }, session)) {
    // The new plan must exist and be open first, as saveCheck asks for both. Id 0 makes each bill
    // a new one with its own number, and the bills of the old plan stay untouched.
    saveCheck({ ...bill, id: 0, planId: saved.val }, session);
  }
  return saved;
};

const loadPlan: Handler = (form, session) => {
  const [plan] = withCaptions([get('checkPlan', form.id ?? form.planId, session)], session);
  const { result: _result, ...head } = plan;
  // The id in the form is that of the plan; left in, it would be taken for the id of a bill.
  const bills = listRecords('checkBill', { ...form, id: undefined, planId: plan.id }, session, {
    orderBy: 'id desc',
    sum: ['totalNum'],
    omit: ['billDetails'],
  });
  return { main: head, ...bills };
};

export default {
  'vx-rofa-saveTransfersBill': allow(
    addOrEdit(transferOut.add, transferOut.edit),
    once(saveTransfer),
  ),
  'vx-inv-move-bill-list': listTransfers,
  'vx-inv-move-out-bill-getBeanById': loadTransfer,
  'vx-inv-move-out-bill-cancel': allow(
    transferOut.cancle,
    moveOn(TRANSFER.sent, TRANSFER.cancelled, 'shopId'),
  ),
  'vx-inv-move-prein-bill-cancel': allow(
    transferIn.cancle,
    moveOn(TRANSFER.sent, TRANSFER.cancelled, 'otherShopId'),
  ),
  'vx-inv-move-in-bill-receive': allow(
    transferIn.in,
    moveOn(TRANSFER.sent, TRANSFER.received, 'otherShopId'),
  ),
  'vx-inv-move-in-bill-cancel': allow(
    transferIn.rollback,
    moveOn(TRANSFER.received, TRANSFER.rolledBack, 'otherShopId'),
  ),

  'vx-rofa-saveCheckPlan': allow(check.add, once(savePlan)),
  'vx-rofa-fetchCheckPlanList': (form, session) =>
    listRecords(
      'checkPlan',
      { ...form, ...(form.showDel && !form.flag && { flag: '1,2,-1' }) },
      session,
      {
        orderBy: 'id desc',
        omit: ['result'],
        ignore: ['showDel'],
        ofShop: true,
      },
    ),
  'vx-rofa-fetchCheckPlanDetail': loadPlan,
  'vx-rofa-dealCheckPlan': allow(check.deal, once(processPlan)),
  'vx-rofa-rollBackCheckPlan': allow(check.rollback, once(rollBackPlan)),
  'vx-rofa-cancellationCheckPlan': allow(check.add, once(cancelPlan)),
  'vx-rofa-copyCheckPlan': allow(check.add, once(copyPlan)),
  'vx-rofa-saveCheckBill': allow(check.add, once(saveCheck)),
  'vx-rofa-fetchCheckBillDetail': ({ id }, session) => {
    const bill = get('checkBill', id, session);
    const [head] = withCaptions([bill], session);
    return { ...head, billDetails: shownLines(bill.billDetails, bill.shopId, session) };
  },
  'vx-rofa-deleteCheckBill': allow(check.add, ({ id }, session) => {
    const bill = get('checkBill', id, session);
    // Once a plan is processed its bills are part of what was posted, so a bill can go only while
    // the plan is open.
    openPlan(bill.planId, PLAN.open, session);
    return { val: update('checkBill', bill.id, { flag: -1 }, session).id };
  }),
  'vx-rofa-fetchCheckPlanPL': ({ planId, id }, session) => {
    const plan = get('checkPlan', planId ?? id, session);
    // A processed plan shows the differences as they were when it was processed, an open one those
    // of this moment.
    const counted = plan.result ?? countedStock(plan, session);
    const of = (some: { diffNum: number }[]) =>
      roundMoney(some.reduce((sum, l) => sum + l.diffNum, 0));
    // Gains and losses are summed apart, and losses stay negative: differences of 3, -5 and -1
    // give a profitNum of 3 and a lossNum of -6.
    return {
      rows: shownLines(counted, plan.shopId, session),
      sum: {
        profitNum: of(counted.filter((line: { diffNum: number }) => line.diffNum > 0)),
        lossNum: of(counted.filter((line: { diffNum: number }) => line.diffNum < 0)),
      },
    };
  },
} satisfies Record<string, Handler>;
