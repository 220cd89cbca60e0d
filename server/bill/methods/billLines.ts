import { GIFT_LINE } from '../../../src/bill/giftLine';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { readingRights } from '../../../src/core/rights/readingRights';
import { searchable, wordsIn } from '../../../src/core/texts/searchable';
import type { Line } from '../../core/billKinds';
import type { Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { seesOwnSalesOnly } from '../../core/people/limits';
import { maySee, needAny } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { idsNamed, withCaptions } from '../../core/records/captions';
import { row, rows, value } from '../../core/records/db';
import { hasWord } from '../../core/records/hasWord';
import { type Asked, type Condition, page, roundMoney } from '../../core/records/record';
import { withChildren } from '../../goods/styleFilter';
import { actOfLine } from '../../marketing/promotions';
import { checkReading, hidesSums, isGiven, madeBy, orTookBack, ownShopIfNeeded } from '../billList';
import { detailRows } from '../saleBill';
import { countsWhole, partFor } from '../sharedSale';
import { LINE_WORTH } from '../sold';

type Kind = 'sale' | 'purchase';

const BILL = 'bill.data';

const ORDERS: Record<string, string> = {
  proDate: 'line.proDate',
  billNo: 'billNo',
  dresCode: "json_extract(style.data, '$.code')",
  compId: 'line.compId',
};

const JOINED = {
  bill: 'JOIN rec bill ON bill.id = line.bill',
  style: 'JOIN rec style ON style.id = line.tenantSpuId',
};

/** Thousands of lines are summed up: only what the conditions ask for is looked up for each. */
const linesWhere = (conditions: Condition[], joined = Object.keys(JOINED)) => {
  const sql = conditions.map(([one]) => `AND ${one}`).join(' ');
  const needed = Object.entries(JOINED).filter(
    ([name]) => joined.includes(name) || sql.includes(`${name}.`),
  );
  return `FROM line ${needed.map(([, join]) => join).join(' ')}
  WHERE line.kind = ? AND line.flag = 1 AND line.unitId = ? ${sql}`;
};

const inList = (column: string, given: unknown): Condition => [
  `${column} IN (SELECT value FROM json_each(?))`,
  JSON.stringify(String(given).split(',').map(Number)),
];

const styleIs = (field: string) => (given: unknown) =>
  inList(`json_extract(style.data, '$.${field}')`, given);

/** Several kinds of lines add up: sales and gifts bring both. */
const TYPES: Record<string, string> = {
  isSale: `line.num > 0 AND line.typeId <> ${GIFT_LINE}`,
  isRefund: 'line.num < 0',
  orGift: `line.typeId = ${GIFT_LINE}`,
  isSpecial: "json_extract(style.data, '$.special') = 1",
};

const TEXTS = ["bill.data, '$.billNo'", "style.data, '$.code'", "style.data, '$.name'"].map(
  (field) => `json_extract(${field})`,
);

/** Who looks for what a customer bought may know no more than its colour. */
function saysWord(word: string, session: Session): Condition {
  const idsOf = (field: string) => JSON.stringify(idsNamed(field, word, session).map(Number));
  return [
    `(line.compId IN (SELECT value FROM json_each(?)) OR
      line.colorId IN (SELECT value FROM json_each(?)) OR ${hasWord(...TEXTS)})`,
    idsOf('compId'),
    idsOf('colorId'),
    word,
  ];
}

const FILTERS: Record<string, (given: unknown, session: Session) => Condition> = {
  proDateGte: (day) => ['line.proDate >= ?', String(day).slice(0, 10)],
  proDateLte: (day) => ['line.proDate <= ?', String(day).slice(0, 10)],
  createdDateGte: (time) => ["json_extract(bill.data, '$.createdDate') >= ?", String(time)],
  createdDateLte: (time) => ["json_extract(bill.data, '$.createdDate') <= ?", String(time)],
  shopId: (id) => inList('line.shopId', id),
  compId: (id) => inList('line.compId', id),
  ownerId: (people) => madeBy(people, BILL),
  typeId: (id) => inList('line.typeId', id),
  tenantSpuId: (id) => inList('line.tenantSpuId', id),
  suppId: styleIs('suppId'),
  season: styleIs('season'),
  brandId: styleIs('brandId'),
  classId: (id, session) => inClass(id, session),
  classIds: (ids, session) => inClass(ids, session),
  numGt: (num) => ['line.num > ?', Number(num)],
  numLt: (num) => ['line.num < ?', Number(num)],
  searchToken: (text, session) => {
    const words = wordsIn(text).map((word) => saysWord(searchable(word), session));
    return [
      words.map(([sql]) => sql).join(' AND ') || '1',
      ...words.flatMap(([, ...values]) => values),
    ];
  },
};

const inClass = (given: unknown, session: Session) =>
  inList(
    "json_extract(style.data, '$.classId')",
    [...withChildren(String(given).split(',').map(Number), session)].join(),
  );

const IGNORED = ['pageNo', 'pageSize', 'wrapper', 'orderBy', 'showStock', ...Object.keys(TYPES)];

function conditionsOf(kind: Kind, form: Asked, session: Session): Condition[] {
  const found = Object.entries(form).flatMap(([name, given]): Condition[] => {
    if (IGNORED.includes(name) || !isGiven(given)) return [];
    const filter = FILTERS[name] ?? refuse(`单据明细没有条件“${name}”`);
    return [filter(given, session)];
  });
  const types = Object.keys(TYPES).filter((name) => Number(form[name]) === 1);
  if (types.length) found.push([`(${types.map((name) => `(${TYPES[name]})`).join(' OR ')})`]);
  if (kind === 'sale' && seesOwnSalesOnly(session)) {
    found.push(orTookBack(madeBy(session.userId, BILL), session.userId, BILL));
  }
  return found;
}

function orderOf(orderBy: unknown) {
  const parts = String(orderBy || 'proDate desc,billNo desc')
    .split(',')
    .flatMap((part) => {
      const [field, direction] = part.trim().split(/\s+/);
      return ORDERS[field] ? `${ORDERS[field]} ${direction === 'asc' ? 'ASC' : 'DESC'}` : [];
    });
  return [...parts, 'line.id DESC'].join();
}

/** What a line counts for. */
const WORTH: Record<Kind, string> = {
  purchase: 'line.money',
  sale: LINE_WORTH,
};

/** What `soldLine` says of a line too. */
const KNOWN_OF_SOLD = /^line\.(proDate|shopId|tenantSpuId) /;

/** What sold lines count for, where no other conditions are asked: looking up each takes much longer. */
const soldWorth = (conditions: Condition[], { unitId }: Session) =>
  conditions.every(([sql]) => KNOWN_OF_SOLD.test(sql))
    ? (value(
        `SELECT sum(money) FROM soldLine line WHERE unitId = ? AND tenantSpuId > 0
         ${conditions.map(([sql]) => `AND ${sql}`).join(' ')}`,
        unitId,
        ...conditions.flatMap(([, ...bound]) => bound),
      ) ?? 0)
    : undefined;

interface SoldLine extends Line {
  data: string;
  worth: number | null;
  billNo: string;
  billRem: string;
  ownerIds: string;
  actIds: string | null;
}

/** The lines of all bills of a kind one by one, with what they come to. */
function linesOf(kind: Kind, given: Asked & Paged, session: Session) {
  const form = ownShopIfNeeded(given, session);
  const conditions = conditionsOf(kind, form, session);
  const values = [kind, session.unitId, ...conditions.flatMap(([, ...bound]) => bound)];
  const { size, offset } = page(form);
  const found = rows<SoldLine>(
    `SELECT line.*, ${WORTH[kind]} worth, json_extract(bill.data, '$.billNo') billNo,
         json_extract(bill.data, '$.rem') billRem, json_extract(bill.data, '$.ownerIds') ownerIds,
         json_extract(bill.data, '$.form.actIds') actIds
       ${linesWhere(conditions)} ORDER BY ${orderOf(form.orderBy)} LIMIT ? OFFSET ?`,
    ...values,
    size,
    offset,
  );
  const known = kind === 'sale' ? soldWorth(conditions, session) : undefined;
  // What somebody took back for colleagues stands among his own lines, and counts for them.
  const isOwn = kind === 'sale' && seesOwnSalesOnly(session) ? [madeBy(session.userId, BILL)] : [];
  const total = value(`SELECT count(*) ${linesWhere(conditions, [])}`, ...values) ?? 0;
  const sum = row<{ num: number; money: number; compNum: number }>(
    `SELECT sum(line.num) num, sum(${known === undefined ? WORTH[kind] : 0}) money,
         count(DISTINCT nullif(line.compId, 0)) compNum ${linesWhere([...conditions, ...isOwn], [])}`,
    ...values,
    ...isOwn.flatMap(([, ...bound]) => bound),
  );
  const hidesMoney = kind === 'purchase' && !maySee(Generals.purprice, session);
  const lines = detailRows(
    found.map(({ data, billRem, cost: _cost, worth, actIds, ...line }) => {
      const { rem, timeLimitDiscountActId, secondKillActId } = JSON.parse(String(data));
      const { price, realPrice, money, ...rest } = line;
      return {
        ...rest,
        rem: rem || billRem,
        ...(!hidesMoney && { price, realPrice, money }),
        ...(kind === 'sale' && {
          actualMoney: roundMoney(worth ?? 0),
          timeLimitDiscountActId,
          secondKillActId,
          ...actOfLine(JSON.parse(actIds ?? '[]'), line, session),
        }),
      };
    }),
    session,
  );
  const money = roundMoney(known ?? sum?.money ?? 0);
  const isOpen = !hidesMoney && !hidesSums(kind, session);
  return {
    rows: withCaptions(lines, session),
    total,
    sum: {
      num: roundMoney(sum?.num ?? 0),
      ...(kind === 'sale' && { compNum: sum?.compNum ?? 0 }),
      ...(isOpen && { [kind === 'sale' ? 'actualMoney' : 'money']: money }),
    },
  };
}

const billLines =
  (kind: Kind): Handler =>
  (form, session) => {
    checkReading(kind, session);
    return linesOf(kind, form, session);
  };

/** What of a line counts for one of those who sold it. */
function partOf(
  staffId: number,
  { ownerIds, num, actualMoney = 0 }: { ownerIds: string; num: number; actualMoney?: number },
  isWhole: boolean,
) {
  const own = partFor(staffId, String(ownerIds || staffId), { num, actualMoney }, isWhole);
  return own && { num: own.num, actualMoney: own.actualMoney };
}

/** What somebody sold, for the page about him. */
const salesOfStaff: HandlerOf<'vx-mdm-getSalesBillList', 'shopId'> = (
  { ownerId, proDateGte, proDateLte, ...form },
  session,
) => {
  // Everybody has a page of his own.
  if (Number(ownerId) !== session.userId) {
    needAny([...readingRights.sale, Features.staff.query], session);
  }
  const asked = { ownerId: Number(ownerId), proDateGte, proDateLte, shopId: form.shopId };
  const { pageNo, pageSize } = form;
  const sold = { ...asked, pageNo, pageSize, orderBy: 'proDate desc' };
  const { rows: lines, total } = linesOf('sale', sold, session);
  const isWhole = countsWhole(session);
  const withPicture = lines.map(({ vxDocCaptions, ...line }) => ({
    ...line,
    ...partOf(asked.ownerId, line, isWhole),
    vxDocCaptions: { fileId: vxDocCaptions?.docId },
  }));
  return { rows: withPicture, total };
};

export default {
  'vx-mdm-getSalesBillList': salesOfStaff,
  'vx-rofa-loadSeleDetailBill': billLines('sale'),
  'vx-rofa-loadPurchaseDetailBill': billLines('purchase'),
} satisfies Handlers;
