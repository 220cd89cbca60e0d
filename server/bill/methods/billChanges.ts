import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { withoutFigures } from '../../../src/core/rights/withoutFigures';
import { HIDDEN } from '../../../src/core/texts/hidden';
import type { Bill } from '../../core/billKinds';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, may, maySee } from '../../core/people/rights';
import { type Handler, type Session, writing } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import {
  type Condition,
  find,
  get,
  idsIn,
  listRecords,
  pageOf,
  update,
} from '../../core/records/record';
import { say } from '../../core/texts/say';
import { isDeleted, restoreDeleted } from '../../goods/deletedGoods';
import type { Changes, Shown } from '../billChanges';
import { checkReading, hidesMoney, isInSight, mayRead, ofSeenShops, seenBill } from '../billList';
import { billRow, settledBy } from '../saleBill';

/** Goods are in use again; other devices hear of it by the table. */
const reuse = (field: 'tenantSpuIds' | 'ids'): Handler =>
  writing((form, session) => {
    const ids = idsIn({ ids: form[field] });
    for (const id of ids) {
      const style = get('dres_style', id, session);
      if (isDeleted(style)) restoreDeleted(style, session);
      else if (style.flag !== 1) update('dres_style', id, { flag: 1 }, session);
    }
    return { val: ids.length };
  });

/** Other bills as rows, with no more than the person may see of each. */
function billPage(bills: Bill[], form: Paged, session: Session) {
  const rowOf = (bill: Bill) => {
    const row = billRow(bill, session);
    return hidesMoney(bill.kind, session) ? withoutFigures(row) : row;
  };
  const seen = bills.filter((bill) => isInSight(bill, session));
  const shown = pageOf(seen, { pageSize: 15, ...form });
  return { rows: withCaptions(shown.map(rowOf), session), total: seen.length };
}

const parsed = (found: { data: string }[]): Bill[] => found.map(({ data }) => JSON.parse(data));

/** The bills with which the debt of a sale was settled, each with what it settled of it. */
const settledWith: Handler<Fields<'billId'> & Paged> = (form, session) => {
  const sale = seenBill('sale', form.billId, session);
  const settled = settledBy(sale);
  const bills = [...settled.keys()].flatMap(
    (id) => (find('sale', id, session) ?? find('recharge', id, session) ?? []) as Bill[],
  );
  const { rows: found, total } = billPage(bills, form, session);
  return {
    rows: found.map((one) => ({
      ...one,
      relBillId: one.id,
      typeId: one.srcType,
      totalMoney: settled.get(Number(one.id)),
    })),
    total,
  };
};

/** The bills whose lines deliver those of an order. */
const deliveries =
  (kind: 'sale' | 'purchase'): Handler =>
  (form, session) => {
    checkReading(kind, session);
    seenBill(kind === 'sale' ? 'order' : 'purchaseOrder', form.id, session);
    const found = rows<{ data: string }>(
      `SELECT data FROM rec WHERE kind = ? AND unitId = ? AND flag = 1 AND (
         json_extract(data, '$.relBillId') = ? OR id IN (
           SELECT bill FROM line WHERE relId > 0 AND relId IN (SELECT id FROM line WHERE bill = ?)))
       ORDER BY id DESC`,
      kind,
      session.unitId,
      Number(form.id) || 0,
      Number(form.id) || 0,
    );
    return billPage(parsed(found), form, session);
  };

const MONEY = ['totalMoney', 'favorMoney', 'otherCost', 'realPrice', 'money'];
const VEILED = { val: '', caption: HIDDEN };

/** What somebody may not see on a bill, its changes don't tell him either. */
function hiddenFields(model: string, session: Session) {
  const isPurchase = model.startsWith('pur');
  const seesParty = isPurchase
    ? maySee(Generals.provider, session)
    : may(Features.customer.query, session);
  const seesMoney = !isPurchase || maySee(Generals.purprice, session);
  return [...(seesParty ? [] : ['compId']), ...(seesMoney ? [] : MONEY)];
}

function veil(fields: Changes, hidden: string[]): Changes {
  return Object.fromEntries(
    Object.entries(fields).map(([name, { label, ov, nv }]) => {
      const isHidden = hidden.includes(name);
      const shown = (side?: Shown) =>
        side &&
        (isHidden
          ? VEILED
          : { ...side, caption: name === 'flag' ? say(side.caption) : side.caption });
      return [name, { label: say(label), ov: shown(ov), nv: shown(nv) }];
    }),
  );
}

/** Leaves out what happened to bills that the person may not read. */
function readableChanges(session: Session): Condition[] {
  const hidden = [
    ...(may(Features.purchase.adjustRecord, session) ? [] : ['pur%']),
    ...(mayRead('recharge', session) ? [] : ['recharge%']),
  ];
  return hidden.map((model) => ["ifnull(json_extract(data, '$.model'), '') NOT LIKE ?", model]);
}

const changes: HandlerOf<'vx-rofa-getBillModifyRecord'> = (form, session) => {
  const page = listRecords('billChange', ofSeenShops(form, session), session, {
    ofShop: true,
    optional: ['model', 'modelId'],
    conditions: () => readableChanges(session),
  });
  const shown = page.rows.map((row) => {
    const hidden = hiddenFields(row.model, session);
    const veilAll = (parts: Record<string, Changes[]> = {}) =>
      Object.fromEntries(
        Object.entries(parts).map(([kind, some]) => [kind, some.map((one) => veil(one, hidden))]),
      );
    const { main = {}, payways, details } = row;
    return {
      ...row,
      main: veil(main, hidden),
      payways: veilAll(payways),
      details: veilAll(details),
    };
  });
  return { ...page, rows: shown };
};

export default {
  'vx-rofa-getBillModifyRecord': changes,
  'vx-dres-spu-restoreInBatchSync': allow(Features.goods.batchDel, reuse('tenantSpuIds')),
  'vx-dres-spu-enable': allow(Features.goods.batchEnable, reuse('ids')),
  'vx-rofa-findVerifyBills': settledWith,
  'vx-rofa-findMallBillSales': deliveries('sale'),
  'vx-rofa-findPurOrderBills': deliveries('purchase'),
} satisfies Handlers;
