/*
 * Shares goods for customers to try on and shows the shop what came of it. shareForTryOn checks
 * goods, limits and credits before it stores a share, which findShare later finds by its id
 * without a session. tryOnRecords takes a month's tries in order of time, sets them against
 * purchases, and has cardOf and spuRow build a card per customer with a row per style. Credits are
 * records of their own, and the balance is their sum.
 */
import { randomUUID } from 'node:crypto';
import type { RecordCard, RecordList, RecordSpu } from '../../src/ai/tryOn/AiTryOnApi';
import { MAX_SELECTION, RECORD_STATUS } from '../../src/ai/tryOn/AiTryOnConstants';
import { cardsWith } from '../../src/ai/tryOn/cardsWith';
import { Features } from '../../src/core/rights/Features';
import { searchFor } from '../../src/core/texts/searchable';
import type { Fields } from '../core/forms/form';
import { may, need } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { caption, withCaptions } from '../core/records/captions';
import { rows } from '../core/records/db';
import { belongsToShop, dateText, find, insert, type Rec, records } from '../core/records/record';
import { visitorAddress } from '../core/visitorAddress';
import { shownPrice } from '../goods/seenPrices';
import { styleOf } from '../goods/styles';

const SHARE = 'tryOnShare';
const TRY_ON = 'tryOn';
const CREDIT = 'tryOnCredit';

// CREDIT is left out because its records serve the whole unit.
belongsToShop(SHARE, TRY_ON);

/** What one picture costs, in credits. */
export const TRY_ON_PRICE = 1;

/** All shops of a unit pay from one account. */
export const tryOnCredits = (session: Session): number =>
  sum(records(CREDIT, {}, session).map(({ num }) => num));

/** An order brings its credits once, however often its page is sent. */
export function addCredits(num: number, order: string, session: Session) {
  // A repeated order changes nothing, even if it comes with another `num`.
  if (!records(CREDIT, { order }, session).length) insert(CREDIT, { num, order }, session);
}

/**
 * Forms may carry numbers as text, so '3' passes, while '', 0 and 1.5 don't.
 */
const isCount = (given: unknown) => Number.isInteger(Number(given)) && Number(given) >= 1;

type AskedShare = Fields<
  | 'tenantSpuIds'
  | 'maxFittingCount'
  | 'maxFittingCountPerCustomer'
  | 'showPriceFlag'
  | 'showAddToCartFlag'
>;

/** Goods for customers to try on, under an id that nobody guesses. */
export function shareForTryOn(form: AskedShare, session: Session) {
  // '5,5,,7' becomes 5 and 7. A missing field leaves an empty list, which is refused next.
  const ids = [...new Set(String(form.tenantSpuIds ?? '').split(','))].filter(Boolean);
  if (!ids.length) refuse('请选择货品');
  if (ids.length > MAX_SELECTION) refuse(`一次最多分享${MAX_SELECTION}款货品`);
  for (const id of ids) {
    const style = styleOf(id, session);
    // An unknown style has no flag and is refused here too.
    if (style?.flag !== 1 || !style.docId) refuse('只能分享有图片的在售货品');
  }
  const { maxFittingCount = 1, maxFittingCountPerCustomer = 1 } = form;
  const isFair = [maxFittingCount, maxFittingCountPerCustomer].every(isCount);
  // One customer can't be granted more tries than the whole share has.
  if (!isFair || Number(maxFittingCountPerCustomer) > Number(maxFittingCount)) {
    refuse('试衣次数不正确');
  }
  // The balance must cover the share when used to the full: 20 tries at a price of 1 need 20
  // credits. This only compares and books nothing.
  if (tryOnCredits(session) < Number(maxFittingCount) * TRY_ON_PRICE) {
    refuse('试衣点数不足，请先充值');
  }
  // The price flag holds for the whole share, so a single style whose price this user may not see
  // hides the prices of all.
  const priceOf = shownPrice(session);
  // Whoever may not see the prices would read them there.
  const mayShow = ids.every((id) => priceOf(styleOf(id, session) ?? {}) !== undefined);
  const { shareId } = insert(
    SHARE,
    {
      shareId: randomUUID(),
      tenantSpuIds: ids.join(),
      maxFittingCount,
      maxFittingCountPerCustomer,
      showPriceFlag: mayShow ? Number(form.showPriceFlag ?? 1) : 0,
      showAddToCartFlag: Number(form.showAddToCartFlag ?? 0),
    },
    session,
  );
  return { shareId, shareUrl: visitorAddress(session, `/web/aiFitting?shareId=${shareId}`) };
}

/** What stands behind a share, for whoever has its address. */
export function findShare(shareId: string): Rec<'tryOnShare'> | undefined {
  // Read straight from the table, since a visitor brings no session whose unit or shop could
  // narrow the search.
  const [found] = rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = '${SHARE}' AND flag = 1
     AND json_extract(data, '$.shareId') = ?`,
    shareId,
  );
  return found && JSON.parse(found.data);
}

interface Purchase {
  custId: number;
  tenantSpuId: number;
  /**
   * Below 0 for what was brought back.
   */
  num: number;
  /**
   * When the bill was saved, not its business date, so that it can be compared with the time of a
   * try.
   */
  at: string;
}

/** What these customers bought and brought back since a day, in its order. */
const purchasesOf = (custIds: number[], since: string, { unitId }: Session) =>
  rows<Purchase & Record<string, string | number>>(
    `SELECT sold.compId custId, line.tenantSpuId, line.num, json_extract(bill.data, '$.createdDate') at
     FROM sold JOIN soldLine line ON line.bill = sold.bill JOIN rec bill ON bill.id = sold.bill
     WHERE sold.compId IN (SELECT value FROM json_each(?)) AND sold.compId > 0
     AND sold.unitId = ? AND sold.proDate >= ? ORDER BY at`,
    JSON.stringify(custIds),
    unitId,
    since,
  );

/**
 * Groups stand in order of first appearance and keep the order of their items, on which cardOf and
 * spuRow rely.
 */
const grouped = <Item>(items: Item[], groupOf: (item: Item) => string) =>
  items.reduce((groups, item) => {
    const key = groupOf(item);
    return groups.set(key, [...(groups.get(key) ?? []), item]);
  }, new Map<string, Item[]>());

/**
 * Tries and purchases share this key, so the rows of one find their match in the other.
 */
const keyOf = ({ custId, tenantSpuId }: Fields<'custId' | 'tenantSpuId'>) =>
  `${custId} ${tenantSpuId}`;

/** Bought is what the customer has kept of what he took after trying it on. */
function spuRow(
  tries: Rec<'tryOn'>[],
  bought: Purchase[],
  priceOf: ReturnType<typeof shownPrice>,
  session: Session,
): RecordSpu {
  // Needs at least one try, the earliest first.
  const [{ tenantSpuId, createdDate: firstFittingDate }] = tries;
  const since = bought.filter(({ at }) => at >= firstFittingDate);
  // Two bought and two brought back add up to 0 and don't count as purchased; with one brought
  // back, one is kept and it does. The time given is that of the first purchase after the first
  // try.
  const purchasedFlag = sum(since.map(({ num }) => num)) > 0;
  const style = styleOf(tenantSpuId, session);
  return {
    tenantSpuId,
    spuName: style?.name,
    salePrice: priceOf(style ?? {}),
    docId: style?.docId,
    firstFittingDate,
    purchasedFlag,
    purchaseTime: purchasedFlag ? since.find(({ num }) => num > 0)?.at : undefined,
    likedFlag: tries.some(({ likedFlag }) => likedFlag),
  };
}

function cardOf(
  tries: Rec<'tryOn'>[],
  bought: Map<string, Purchase[]>,
  session: Session,
): RecordCard {
  const [{ custId }] = tries;
  const priceOf = shownPrice(session);
  // A customer who isn't found still gets a card, without gender and picture.
  const { gender, avatar } = find('sc_user_cust', custId, session) ?? {};
  const spuRows = [...grouped(tries, keyOf).entries()].map(([key, some]) =>
    spuRow(some, bought.get(key) ?? [], priceOf, session),
  );
  return {
    custId,
    customerName: caption('custId', custId, session),
    gender,
    avatar,
    lastFittingDate: tries[tries.length - 1].createdDate,
    fittingSpuNum: spuRows.length,
    purchasedSpuNum: spuRows.filter(({ purchasedFlag }) => purchasedFlag).length,
    spuRows: withCaptions(spuRows, session),
  };
}

/**
 * Strict, because the month becomes part of the date limits below: '2024-13' or '2024-1' is
 * refused.
 */
const isMonth = (given: unknown) => /^\d{4}-(0[1-9]|1[0-2])$/.test(String(given));

/** Who tried on what in a month, and what came of it. */
export function tryOnRecords(
  form: Fields<'yearMonth' | 'status' | 'searchToken'>,
  session: Session,
): RecordList {
  need(Features.customer.query, session);
  const { yearMonth = dateText().slice(0, 7), status = RECORD_STATUS.ALL } = form;
  if (!isMonth(yearMonth)) refuse('月份不正确');
  const { shopId } = session;
  const within = { createdDateGte: yearMonth, createdDateLte: `${yearMonth}-31`, shopId };
  // The order is needed further on: the first try of a style and the last of a customer are taken
  // by position.
  const tries = records(TRY_ON, within, session).sort((a, b) =>
    a.createdDate.localeCompare(b.createdDate),
  );
  const custIds = [...new Set(tries.map(({ custId }) => custId))];
  // Open towards the end, so a try on the 30th that leads to a purchase in the next month still
  // counts.
  const bought = grouped(purchasesOf(custIds, `${yearMonth}-01`, session), keyOf);
  const cards = [...grouped(tries, ({ custId }) => String(custId)).values()]
    .map((own) => cardOf(own, bought, session))
    .sort((a, b) => b.lastFittingDate.localeCompare(a.lastFittingDate));
  const isFound = searchFor(form.searchToken);
  // A card found by one style's name keeps all its rows.
  const isSought = ({ customerName, spuRows }: RecordCard) =>
    isFound(customerName, ...spuRows.map(({ spuName }) => spuName));
  if (!may(Features.goods.stdprice1, session)) {
    for (const row of cards.flatMap(({ spuRows }) => spuRows)) delete row.salePrice;
  }
  // Counted before search and status narrow the cards, so the figures stay those of the month. A
  // style that one customer tried three times counts once.
  const fittingCount = sum(cards.map(({ fittingSpuNum }) => fittingSpuNum));
  const purchasedCount = sum(cards.map(({ purchasedSpuNum }) => purchasedSpuNum));
  // The rate is a percentage with one decimal: 1 of 3 gives 333 / 10 = 33.3. Without tries it is
  // 0, which avoids dividing by 0.
  return {
    stat: {
      shareCount: records(SHARE, within, session).length,
      fittingCount,
      purchasedCount,
      conversionRate: fittingCount ? Math.round((purchasedCount / fittingCount) * 1000) / 10 : 0,
    },
    rows: withCaptions(cardsWith(status, cards.filter(isSought)), session),
    warnings: [],
    yearMonth,
  };
}
