import { Generals } from '../../src/core/rights/Generals';
import { searchFor } from '../../src/core/texts/searchable';
import { partsOf } from '../bill/sharedSale';
import type { Fields } from '../core/forms/form';
import { maySee } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { rows, value } from '../core/records/db';
import { conditionsIn, gather, orderIn } from '../core/records/ranking';
import { page } from '../core/records/record';
import { bound, boundDays, IN_SCOPE, SALES_IN_SCOPE, scopeOf } from '../core/records/reportScope';
import { say } from '../core/texts/say';
import { allStyles, propertyFilter, searchedWords } from '../goods/styleFilter';
import type { AskedDays, AskedGoods, AskedRows } from './askedReport';

/** What some sales came to, and what their goods had cost. */
export interface Sums {
  id: number;
  money: number;
  cost: number;
  num: number;
  discount: number;
}

const FIGURES = ['money', 'cost', 'num', 'discount'] as const;

/** What a ranking by profit is about; conditions on goods can stand beside it. */
export type AskedProfit = AskedDays & AskedGoods & AskedRows & Fields<'groupType'>;

/** The goods that a request narrows a ranking to, whatever it ranks; all if it says nothing of them. */
function chosenGoods(form: AskedProfit, session: Session) {
  const { searchToken: _text, groupType: _group, ...asked } = conditionsIn(form);
  if (!Object.keys(asked).length) return undefined;
  const isAsked = propertyFilter(asked, session);
  return [...allStyles(session).values()].filter(isAsked).map(({ id }) => id);
}

/** What was sold, put together by a column of the bill, or by goods. */
function soldBy(
  column: 'shopId' | 'compId' | 'bill' | 'ownerIds' | 'tenantSpuId',
  form: AskedProfit,
  session: Session,
) {
  const goods = chosenGoods(form, session);
  const usesLines = goods || column === 'tenantSpuId';
  const isOfDays = column === 'shopId' || column === 'ownerIds';
  const table = usesLines ? 'soldLine' : isOfDays ? 'soldDay' : 'sold';
  const joined = goods && column !== 'tenantSpuId';
  const sums = FIGURES.map((name) => `sum(${table}.${name}) ${name}`).join();
  return rows<Omit<Sums, 'id'> & { id: number | string }>(
    `SELECT ${column} id, ${sums} FROM ${table}
     ${joined ? 'JOIN sold USING(unitId, proDate, bill, shopId)' : ''}
     WHERE ${usesLines ? IN_SCOPE : SALES_IN_SCOPE}
     ${goods ? 'AND tenantSpuId IN (SELECT value FROM json_each(?))' : ''}
     GROUP BY ${column}`,
    ...bound(scopeOf(form, session)),
    ...(goods ? [JSON.stringify(goods)] : []),
  );
}

const byColumn =
  (column: 'shopId' | 'compId' | 'bill' | 'tenantSpuId') => (form: AskedProfit, session: Session) =>
    soldBy(column, form, session) as Sums[];

const byProperty = (field: 'suppId' | 'brandId') => (form: AskedProfit, session: Session) => {
  const styles = allStyles(session);
  const goods = byColumn('tenantSpuId')(form, session);
  return gather(goods, ({ id }) => Number(styles.get(id)?.[field]) || 0);
};

/** What several people sold together is shared, so that all of them come to what was sold. */
function bySeller(form: AskedProfit, session: Session) {
  const shared = soldBy('ownerIds', form, session).flatMap(({ id, ...sums }) =>
    partsOf(String(id).split(',').map(Number), sums, false),
  );
  return gather(shared, ({ id }) => id);
}

/** Names for what has none. */
export const NOBODY: Record<string, string> = {
  compId: '散客',
  suppId: '无供应商',
  brandId: '无品牌',
  ownerId: '未指定店员',
  sellerId: '未指定店员',
};

/** Gives the text of each row in which a search looks for it. */
type Texts = (form: AskedProfit, session: Session) => (id: number) => string;

const captionOf =
  (field: string): Texts =>
  (_form, session) =>
  (id) =>
    id ? caption(field, id, session) : say(NOBODY[field] ?? '');

/** Read all at once: one by one it takes longer than all else. */
const billTexts: Texts = (form, session) => {
  // Who may not know what customers brought doesn't find their sales by their names either.
  const nameOf = maySee(Generals.custProfit, session)
    ? captionOf('compId')(form, session)
    : () => '';
  const found = rows<{ id: number; billNo: string; compId: number }>(
    `SELECT id, json_extract(data, '$.billNo') billNo, json_extract(data, '$.compId') compId
     FROM rec INDEXED BY rec_heads WHERE kind = 'sale' AND unitId = ?
     AND json_extract(data, '$.proDate') BETWEEN ? AND ?
     AND shopId IN (SELECT value FROM json_each(?))`,
    ...boundDays(scopeOf(form, session)),
  );
  const texts = new Map(found.map(({ id, billNo, compId }) => [id, `${billNo} ${nameOf(compId)}`]));
  return (id) => texts.get(id) ?? '';
};

const goodsTexts: Texts = (_form, session) => (id) => {
  const style = allStyles(session).get(id);
  return style ? `${style.code} ${style.name} ${style.codepy ?? ''}` : say('其他费用');
};

/** By what profit can be put together, and in what a search looks for it. */
const GROUPS = {
  spu: { sums: byColumn('tenantSpuId'), texts: goodsTexts },
  shop: { sums: byColumn('shopId'), texts: captionOf('shopId') },
  supp: { sums: byProperty('suppId'), texts: captionOf('suppId') },
  brand: { sums: byProperty('brandId'), texts: captionOf('brandId') },
  bill: { sums: byColumn('bill'), texts: billTexts },
  cust: { sums: byColumn('compId'), texts: captionOf('compId') },
  seller: { sums: bySeller, texts: captionOf('ownerId') },
};

export type ProfitGroup = keyof typeof GROUPS;

export const isProfitGroup = (given: unknown): given is ProfitGroup =>
  Object.hasOwn(GROUPS, String(given));

/** The sums of whatever is ranked, as far as search and goods filter let it through. */
export function profitSums(group: ProfitGroup, form: AskedProfit, session: Session): Sums[] {
  const { sums, texts } = GROUPS[group] ?? refuse('统计方式不正确');
  const all = sums(form, session);
  if (!searchedWords(form).length) return all;
  const isFound = searchFor(form.searchToken);
  const textOf = texts(form, session);
  return all.filter(({ id }) => isFound(textOf(Number(id))));
}

/** Whether a request is about less than all that was sold. */
export const isNarrowed = (form: AskedProfit) => {
  const { groupType: _group, ...asked } = conditionsIn(form);
  return Object.keys(asked).length > 0;
};

/** How profit is ranked unless a request says otherwise. */
export const STANDARD_ORDER = 'profit desc';

/** What the database can rank bills by. It rounds shares otherwise than we do. */
const BILL_ORDERS: Record<string, string> = {
  profit: 'money - cost',
  money: 'money',
  costMoney: 'cost',
  num: 'num',
  totalFavorMoney: 'discount',
};

/**
 * The first bills of a ranking, up to the page that is asked for; nothing where the database can't say.
 * Reading all bills of a month takes five times as long.
 */
export function leadingBills(form: AskedProfit, session: Session) {
  const { field, isDown } = orderIn(form, STANDARD_ORDER);
  const { size, offset } = page(form);
  if (isNarrowed(form) || !Object.hasOwn(BILL_ORDERS, field) || size < 0) return undefined;
  const scope = bound(scopeOf(form, session));
  const bills = rows<Sums>(
    `SELECT bill id, ${FIGURES.join()} FROM sold WHERE ${SALES_IN_SCOPE}
     ORDER BY round(${BILL_ORDERS[field]}, 6) ${isDown ? 'DESC' : 'ASC'}, bill LIMIT ?`,
    ...scope,
    offset + size,
  );
  const total = value(`SELECT sum(billNum) FROM soldDay WHERE ${SALES_IN_SCOPE}`, ...scope) ?? 0;
  return { bills, total };
}
