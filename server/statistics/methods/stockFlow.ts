import { Features } from '../../../src/core/rights/Features';
import { seesShops } from '../../bill/billList';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { isOthersSale, notBeforeAllowed } from '../../core/people/limits';
import { allow } from '../../core/people/rights';
import type { Handler, Session } from '../../core/people/session';
import { caption, withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { get, page, roundMoney } from '../../core/records/record';
import { dayOf } from '../../core/records/reportScope';
import { allStyles, type Style, searchedWords, textTest } from '../../goods/styleFilter';
import { stockShops } from '../../stock/stockShops';

/** The kind of business by which a `move` of stock came about, by the kind of its `bill`. */
export const BIZ_TYPE = `CASE bill.kind
  WHEN 'sale' THEN 1112
  WHEN 'purchase' THEN 1300
  WHEN 'checkPlan' THEN 3500
  WHEN 'transfer' THEN iif(move.num < 0, 3700, 3800)
  WHEN 'chainTransfer' THEN iif(move.num < 0, 3700, 3800)
  ELSE ifnull(json_extract(bill.data, '$.bizType'), 3400) END`;

/** What each bill did to the stock of a style in a shop. */
const MOVES = `SELECT move.proDate bizDate, move.bill billId, move.shopId, move.tenantSpuId,
    ${BIZ_TYPE} bizType, bill.kind kind, json_extract(bill.data, '$.billNo') billNo,
    sum(max(move.num, 0)) inNum, -sum(min(move.num, 0)) outNum, sum(move.num) num
  FROM stockMoveByDay move JOIN rec bill ON bill.id = move.bill
  WHERE move.proDate BETWEEN ? AND ? AND move.shopId IN (SELECT value FROM json_each(?))
  AND move.tenantSpuId IN (SELECT value FROM json_each(?))
  GROUP BY move.proDate, move.bill, move.shopId, move.tenantSpuId, 5`;

interface Move {
  bizDate: string;
  billId: number;
  shopId: number;
  tenantSpuId: number;
  bizType: number;
  kind: string;
  billNo: string;
  inNum: number;
  outNum: number;
  num: number;
}

interface MovedDay {
  bizDate: string;
  inNum: number;
  outNum: number;
  count: number;
}

const sums = ({ inNum, outNum }: Pick<MovedDay, 'inNum' | 'outNum'>) => ({
  inNum: roundMoney(inNum),
  outNum: roundMoney(outNum),
  num: roundMoney(inNum - outNum),
});

/** The colours and sizes that a bill moved, such as "黑色 M +2", and what the shop had after it. */
function stockAfter({ billId, bizDate, shopId, tenantSpuId }: Move, session: Session) {
  const skus = rows<{ colorId: number; sizeId: number; num: number | null; remainNum: number }>(
    `SELECT colorId, sizeId, sum(num) FILTER (WHERE bill = ? AND proDate = ?) num, sum(num) remainNum
     FROM stockMove WHERE shopId = ? AND tenantSpuId = ? AND (proDate, bill) <= (?, ?)
     GROUP BY colorId, sizeId`,
    billId,
    bizDate,
    shopId,
    tenantSpuId,
    bizDate,
    billId,
  );
  const specs = skus.flatMap(({ colorId, sizeId, num, remainNum }) => {
    if (num === null) return [];
    const names = [caption('colorId', colorId, session), caption('sizeId', sizeId, session)];
    return {
      name: names.filter(Boolean).join(' '),
      num: roundMoney(num),
      remainNum: roundMoney(remainNum),
    };
  });
  return { specs, remainNum: roundMoney(skus.reduce((sum, sku) => sum + sku.remainNum, 0)) };
}

/** Who may not open a bill doesn't read its number either. */
const tellsNumber = ({ kind, billId, shopId }: Move, session: Session) =>
  seesShops([shopId], session) &&
  !(kind === 'sale' && isOthersSale(get('sale', billId, session), session));

/** The days on which a page lies, and what of them comes before it: only these are looked through. */
function daysOfPage(days: MovedDay[], { size, offset }: ReturnType<typeof page>) {
  let before = 0;
  const on = days.filter(({ count }) => {
    const start = before;
    before += count;
    return start + count > offset && (size < 0 || start < offset + size);
  });
  const earlier = days.slice(0, on.length ? days.indexOf(on[0]) : days.length);
  return {
    from: on.at(-1)?.bizDate ?? '',
    to: on[0]?.bizDate ?? '',
    skipped: offset - earlier.reduce((sum, { count }) => sum + count, 0),
  };
}

/** What came into the shops and left them, bill by bill, with the sums of each whole day. */
const movements: Handler<
  Fields<'shopId' | 'proDateGte' | 'proDateLte' | 'searchToken' | 'bizType'> & Paged
> = (form, session) => {
  const shops = stockShops(form, session);
  const firstDay = dayOf(form.proDateGte);
  const startDate = notBeforeAllowed(firstDay, session);
  const endDate = dayOf(form.proDateLte || firstDay);
  const tests = searchedWords(form).map(textTest);
  const styles = allStyles(session);
  const asked = [...styles.values()].filter((style) => tests.every((test) => test(style)));
  const bizType = Math.max(0, Number(form.bizType) || 0);
  const given = [
    JSON.stringify(shops),
    JSON.stringify(asked.map(({ id }) => id)),
    bizType,
    bizType,
  ];
  const found = `FROM (${MOVES}) WHERE ? = 0 OR bizType = ?`;
  const days = rows<MovedDay>(
    `SELECT bizDate, sum(inNum) inNum, sum(outNum) outNum, count(*) count ${found}
     GROUP BY bizDate ORDER BY bizDate DESC`,
    startDate,
    endDate,
    ...given,
  );
  const { size } = page(form);
  const { from, to, skipped } = daysOfPage(days, page(form));
  const shown = rows<Move>(
    `SELECT * ${found} ORDER BY bizDate DESC, billId DESC, tenantSpuId, bizType LIMIT ? OFFSET ?`,
    from,
    to,
    ...given,
    size,
    skipped,
  );
  const matchedTokens = searchedWords(form);
  const described = shown.map((move) => {
    const { name, code, docId } = styles.get(move.tenantSpuId) as Style;
    const id = [move.billId, move.shopId, move.tenantSpuId, move.bizType].join('_');
    const after = stockAfter(move, session);
    const isKnown = tellsNumber(move, session);
    const billNo = isKnown ? move.billNo : '';
    return { ...move, ...sums(move), ...after, billNo, id, name, code, docId, matchedTokens };
  });
  const sumOf = (field: 'inNum' | 'outNum' | 'count') =>
    days.reduce((sum, day) => sum + day[field], 0);
  return {
    rows: withCaptions(described, session),
    total: sumOf('count'),
    sum: sums({ inNum: sumOf('inNum'), outNum: sumOf('outNum') }),
    sumByDay: days.map((day) => ({ bizDate: day.bizDate, ...sums(day) })),
  };
};

export default {
  'vx-inv-stat-flowList': allow(Features.homePage.goodsSum, movements),
} satisfies Handlers;
