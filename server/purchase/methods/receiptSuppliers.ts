/*
 * Manages the suppliers that send receipts to the shop and ranks suppliers by what was bought from
 * them. Subscribing and cancelling set a flag on the sender's record, and binding ties his number
 * to a supplier in the shop's own books. The ranking reads purchases and sales from the same day
 * on, has soldOf share the sold pieces among those who brought the style, and then sorts, numbers
 * and pages the rows. Each handler is registered behind a right that also demands permission to
 * know suppliers.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { hidesMoney, hidesSums } from '../../bill/billList';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { notBeforeAllowed } from '../../core/people/limits';
import { allow, maySee, type Right } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { rows } from '../../core/records/db';
import {
  count,
  daysAgo,
  get,
  idsIn,
  listRecords,
  pageOf,
  type Rec,
  records,
  roundMoney,
  update,
} from '../../core/records/record';
import { bindSupplier, ownSuppliers } from '../receipts';

const { purchase, provider } = Features;

/** Whoever may not know the suppliers learns nothing here. */
const named =
  (right: string): Right =>
  (_form, session) =>
    maySee(Generals.provider, session) ? right : refuse('您当前暂无查看供应商的权限');

/** The last word counts, however often it is said: neither this nor the binding needs a key. */
const setSubscribed = (flag: 0 | 1) =>
  writing((form, session) => {
    // The answer counts the ids asked for, not the records whose flag really changed.
    const ids = idsIn(form);
    if (!ids.length) refuse('请选择供应商');
    for (const id of ids) update('receiptSupp', id, { flag }, session);
    return { val: ids.length };
  });

/**
 * The form names the sender's record by id, but the binding goes by his sn, so the record is read
 * first.
 */
const bindLocal = writing(({ id, suppId }, session) => ({
  val: bindSupplier(get('receiptSupp', id, session).sn, suppId, session),
}));

/**
 * The names a client may sort by. Each is also a field of the ranked rows, since the sort uses it
 * as a key; any other name falls back to totalNum.
 */
const ORDERS = ['totalNum', 'totalMoney', 'salesNum', 'sellThroughRate'] as const;

interface Bought {
  suppId: number;
  tenantSpuId: number;
  num: number;
}

/** How much of what each supplier brought is sold: of a style no more than came, shared by who brought it. */
function soldOf(bought: Bought[], soldNum: Map<number, number>) {
  // All pieces of a style must be added up before the first share is worked out. A supplier who
  // got back more than he brought counts as 0, so he does not lessen what others brought.
  const came = new Map<number, number>();
  for (const { tenantSpuId, num } of bought) {
    came.set(tenantSpuId, (came.get(tenantSpuId) ?? 0) + Math.max(0, num));
  }
  const passed = new Map<number, number>();
  const sold = new Map<number, number>();
  for (const { suppId, tenantSpuId, num } of bought) {
    // Besides leaving out pure returns, this keeps the division below sound: a row with num above
    // 0 is itself part of the total, so the total cannot be 0.
    if (num <= 0) continue;
    const all = came.get(tenantSpuId) as number;
    // Lies between 0 and 1: net returns from customers count as nothing sold, and sales of older
    // stock cannot exceed what came in these days.
    const share = Math.min(Math.max(0, soldNum.get(tenantSpuId) ?? 0), all) / all;
    // Rounding the running total rather than each share keeps the sum right. With 6 and 10 pieces
    // brought and 3 sold the share is 0.1875: the first gets round(1.125) = 1, the second round(3)
    // - 1 = 2.
    const before = passed.get(tenantSpuId) ?? 0;
    passed.set(tenantSpuId, before + num);
    // Whole pieces, which together are as many as were sold.
    const own = Math.round((before + num) * share) - Math.round(before * share);
    // Matters for parts of a piece: 0.5 brought and fully sold would round up to 1, more than
    // came.
    sold.set(suppId, (sold.get(suppId) ?? 0) + Math.min(own, num));
  }
  return sold;
}

/** What the shop bought from each supplier in the last days, and how much of these goods it sold. */
const rank: Handler<Fields<'days' | 'orderBy'> & Paged> = (form, session) => {
  // Missing, unreadable or 0 means 30 days; anything else is held between 1 and 366, so -5 becomes
  // 1.
  const days = Math.min(Math.max(Number(form.days) || 30, 1), 366);
  // Today is one of the days, so 1 day starts at daysAgo(0). The limit on how far this user may
  // look back is applied to that start.
  const from = notBeforeAllowed(daysAgo(days - 1), session);
  const lines = rows<Bought>(
    `SELECT compId suppId, tenantSpuId, sum(num) num FROM line
     WHERE kind = 'purchase' AND flag = 1 AND shopId = ? AND proDate >= ? AND compId > 0
     GROUP BY compId, tenantSpuId`,
    session.shopId,
    from,
  );
  // With discounts and fees, which no line has.
  const moneyOf = new Map(
    rows<{ suppId: number; money: number }>(
      `SELECT json_extract(data, '$.compId') suppId, sum(json_extract(data, '$.totalMoney')) money FROM rec
       WHERE kind = 'purchase' AND flag = 1 AND unitId = ? AND shopId = ?
       AND json_extract(data, '$.proDate') >= ? GROUP BY suppId`,
      session.unitId,
      session.shopId,
      from,
    ).map(({ suppId, money }) => [suppId, money]),
  );
  // Sales are counted by style alone, as they do not tell whose pieces were sold; soldOf divides
  // them up.
  const soldNum = new Map(
    rows<{ tenantSpuId: number; num: number }>(
      `SELECT tenantSpuId, sum(num) num FROM line WHERE kind = 'sale' AND flag = 1
       AND shopId = ? AND proDate >= ? GROUP BY tenantSpuId`,
      session.shopId,
      from,
    ).map(({ tenantSpuId, num }) => [tenantSpuId, num]),
  );
  const sold = soldOf(lines, soldNum);
  // The purchase lines decide who is ranked. Money without any line in these days adds no row.
  const bought = [...new Set(lines.map(({ suppId }) => suppId))].map((suppId) => {
    const own = lines.filter((line) => line.suppId === suppId);
    return {
      suppId,
      totalNum: sum(own.map(({ num }) => num)),
      totalMoney: moneyOf.get(suppId) ?? 0,
    };
  });
  const names = new Map(records('sc_org_supp', {}, session).map((one) => [one.id, one]));
  const isVeiled = hidesMoney('purchase', session) || hidesSums('purchase', session);
  const orderBy = ORDERS.find((name) => name === form.orderBy) ?? 'totalNum';
  // Leaving out the figure is not enough, as the order alone would show who was paid more.
  if (isVeiled && orderBy === 'totalMoney') refuse('您当前暂无查看进货价的权限');
  const all = bought.map(({ suppId, totalNum, totalMoney }) => {
    const salesNum = sold.get(suppId) ?? 0;
    const { name = '', nameShort = '' } = names.get(suppId) ?? {};
    return {
      id: suppId,
      suppName: name,
      suppShopName: nameShort === name ? '' : nameShort,
      totalNum: roundMoney(totalNum),
      totalMoney: roundMoney(totalMoney),
      salesNum: roundMoney(salesNum),
      sellThroughRate: totalNum > 0 ? Math.round((salesNum / totalNum) * 10_000) / 10_000 : '',
    };
  });
  // Equal figures go by id, so that pages do not overlap from one request to the next. An empty
  // rate counts as 0 here.
  all.sort((a, b) => Number(b[orderBy]) - Number(a[orderBy]) || a.id - b.id);
  // Places are given before paging, so the second page goes on counting. The money is taken out of
  // every row and put back only for those who may see it.
  const ranked = all.map(({ totalMoney, ...row }, index) => ({
    ...row,
    idx: index + 1,
    ...(!isVeiled && { totalMoney }),
  }));
  return { rows: pageOf(ranked, form), total: ranked.length };
};

/**
 * A sender without a bound supplier gets id 0 and an empty name.
 */
const withSupplier = (row: Rec<'receiptSupp'>, session: Session) => {
  const supplier = ownSuppliers(session).get(row.sn);
  return { ...row, suppId: supplier?.id ?? 0, suppName: supplier?.name ?? '' };
};

const FLAGS: Record<string, number> = { subscribed: 1, unsubscribed: 0 };

/** Those that send receipts, with how many the shop listens to. */
const listSuppliers: Handler<Fields<'tab' | 'searchToken'> & Paged> = (form, session) => ({
  ...listRecords('receiptSupp', form, session, {
    search: ['suppShopName', 'suppShopAddr'],
    orderBy: 'flag desc,id',
    ignore: ['tab'],
    // Without a tab both kinds are listed. The two counts in the sum do not depend on the tab.
    where: ({ tab }) => (String(tab) in FLAGS ? { flag: FLAGS[String(tab)] } : {}),
    each: withSupplier,
  }),
  sum: {
    subCount: count('receiptSupp', { flag: 1 }, session),
    unsubCount: count('receiptSupp', { flag: 0 }, session),
  },
});

/**
 * Reading asks for the purchase query right, subscribing for storage, and binding for the right to
 * update suppliers. The second way to bind takes the sender's sn straight from the form; a missing
 * one is refused before String could make the text 'undefined' of it.
 */
export default {
  'vx-rofa-receiptSupp-list': allow(named(purchase.query), listSuppliers),
  'vx-rofa-receiptSupp-subscribe': allow(named(purchase.storage), setSubscribed(1)),
  'vx-rofa-receiptSupp-cancel': allow(named(purchase.storage), setSubscribed(0)),
  'vx-rofa-receiptSupp-bindLocal': allow(named(provider.update), bindLocal),
  'vx-rofa-serviceAccount-bind': allow(
    named(provider.update),
    writing(({ suppSn, suppId }, session) => ({
      val: bindSupplier(String(suppSn || refuse('请选择供应商')), suppId, session),
    })),
  ),
  'vx-rofa-purRank': allow(named(purchase.query), rank),
} satisfies Handlers;
