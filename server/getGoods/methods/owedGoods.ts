/*
 * Answers what a shop still has to get from its suppliers, and what it got, over the last three
 * months. Both lists start from the bills that `boughtGoods` finds for the caller's shop, read the
 * lines of these bills in SQL, add the supplier's description of each style, and only then search
 * and cut out the page. What is owed isn't stored: `owedLines` works it out for the list and for
 * its details alike, so the two agree.
 */
import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import type { Handler, Session } from '../../core/people/session';
import { caption, pictureVariants } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { groupedBy } from '../../core/records/groupedBy';
import { roundMoney } from '../../core/records/record';
import { ORDER } from '../../orders/deliveries';
import { threeMonthsAgo } from '../../purchase/receipts';
import type { AskedPart } from '../boughtGoods';
import {
  boughtFrom,
  idsOf,
  isOrder,
  searchIn,
  shownPart,
  styleOfSeller,
  tradeWith,
} from '../boughtGoods';

interface OwedLine {
  billId: number;
  unitId: number;
  styleId: number;
  colorId: number;
  sizeId: number;
  num: number;
  restNum: number;
}

/** Forms of the goods check give the supplier's shop as `shopId`, which elsewhere is one's own. */
type AskedSupplier = Fields<'epid' | 'sn' | 'mpErpId'>;

/**
 * Takes these three names and leaves the rest of the form behind, because the filter in
 * `boughtGoods` would also hold a `shopid` against the supplier's shop. Names that are missing or
 * empty don't narrow the search.
 */
const supplierIn = ({ epid, sn, mpErpId }: AskedSupplier) => ({ epid, sn, mpErpId });

/** What was ordered in three months and hasn't been sent. Orders that were closed as they are owe nothing. */
function owedLines(form: AskedSupplier, session: Session) {
  // The bills found here are the only limit to the caller's own trade; the SQL below trusts their
  // ids and doesn't ask again whose lines they are.
  const orders = tradeWith(supplierIn(form), session, threeMonthsAgo()).filter(isOrder);
  // Of 9 ordered and 4 sent on lines that refer to the order's line, 5 are left. A line sent in
  // full, or beyond, drops out, so too much of one colour doesn't make up for another that is
  // lacking. An order without `doneFlag` counts as open.
  return rows<OwedLine>(
    `SELECT line.bill billId, line.unitId, tenantSpuId styleId, colorId, sizeId, num,
       round(num - ifnull((SELECT sum(sent.num) FROM line sent
         WHERE sent.relId = line.id AND sent.relId > 0 AND sent.flag = 1), 0), 6) restNum
     FROM line JOIN rec ON rec.id = line.bill
     WHERE line.bill IN (SELECT value FROM json_each(?))
     AND ifnull(json_extract(rec.data, '$.doneFlag'), 0) < ${ORDER.complete}
     ORDER BY line.bill DESC, line.id`,
    idsOf(orders),
  ).filter(({ restNum }) => restNum > 0);
}

/**
 * The style is looked up in the supplier's business, not the caller's; the session serves only for
 * the pictures.
 */
function describe({ styleId, unitId }: Pick<OwedLine, 'styleId' | 'unitId'>, session: Session) {
  const { code, name, docId } = styleOfSeller(styleId, unitId);
  return {
    styleId,
    styleCode: code,
    styleName: name,
    vxDocCaptions: { docId: pictureVariants(docId, session) },
  };
}

const sumOf = <Name extends string>(list: Record<Name, number>[], name: Name) =>
  roundMoney(list.reduce((sum, row) => sum + row[name], 0));

/**
 * One row for each style, however many orders it is owed of. Its `num` adds up only lines of which
 * something is still owed, so an order line sent in full is in neither figure.
 */
const listOwed: Handler<AskedSupplier & AskedPart> = (form, session) => {
  const lines = owedLines(form, session);
  const sellers = new Map(
    tradeWith(supplierIn(form), session, threeMonthsAgo()).map((bill) => [bill.id, bill]),
  );
  const isFound = searchIn(form);
  const all = Array.from(
    groupedBy(lines, ({ styleId }) => styleId),
    ([, own]) => {
      // The supplier and the order date come from the first line of the style alone, even where
      // several orders are summed.
      const bill = sellers.get(own[0].billId);
      return {
        ...describe(own[0], session),
        num: sumOf(own, 'num'),
        restNum: sumOf(own, 'restNum'),
        epid: own[0].unitId,
        sn: bill?.seller.uniCode,
        mpErpId: bill?.seller.shopId,
        dwIds: String(bill?.buyerId),
        orderDate: bill?.proDate,
      };
    },
  ).filter((style) => isFound(style.styleCode, style.styleName));
  const found = new Set(all.map(({ styleId }) => styleId));
  // An order counts once if any style found by the search is owed of it. Count and sums cover all
  // that was found, not just the page shown.
  const orders = lines.flatMap(({ styleId, billId }) => (found.has(styleId) ? billId : []));
  return {
    count: all.length,
    dataList: shownPart(all, form),
    sum: {
      billCount: new Set(orders).size,
      restNum: sumOf(all, 'restNum'),
    },
  };
};

/** A row for each line of an order: the same colour and size can be owed of several. */
const owedDetail: Handler<AskedSupplier & Fields<'styleId'>> = (form, session) => ({
  rows: owedLines(form, session)
    .filter(({ styleId }) => styleId === Number(form.styleId))
    .map(({ unitId, colorId, sizeId, restNum }) => ({
      color: caption('colorId', colorId, { unitId }),
      size: caption('sizeId', sizeId, { unitId }),
      restNum,
    })),
});

interface SentStyle {
  bill: number;
  unitId: number;
  styleId: number;
  num: number;
}

/**
 * Unlike what is owed, this has a row for each style on each bill: a style that came twice is
 * listed twice, with the number and date of either bill.
 */
const listSent: Handler<AskedSupplier & AskedPart> = (form, session) => {
  const bills = new Map(
    boughtFrom(supplierIn(form), session, threeMonthsAgo()).map((bill) => [bill.id, bill]),
  );
  const isFound = searchIn(form);
  const all = rows<SentStyle>(
    `SELECT bill, unitId, tenantSpuId styleId, round(sum(num), 6) num FROM line
     WHERE bill IN (SELECT value FROM json_each(?)) GROUP BY bill, tenantSpuId
     ORDER BY proDate DESC, bill DESC, tenantSpuId`,
    JSON.stringify([...bills.keys()]),
  )
    .map(({ bill, num, ...style }) => {
      const { billNo, proDate } = bills.get(bill) ?? {};
      return { ...describe(style, session), billNo, proDate, num };
    })
    .filter((style) => isFound(style.styleCode, style.styleName));
  return { count: all.length, dataList: shownPart(all, form), sum: { num: sumOf(all, 'num') } };
};

const { query } = Features.purchase;

export default {
  'vx-config-loadCheckGoodsForOwe': allow(query, listOwed),
  'vx-config-loadCheckGoodsForOweDetail': allow(query, owedDetail),
  'vx-config-loadCheckGoodsForRecord': allow(query, listSent),
} satisfies Handlers;
