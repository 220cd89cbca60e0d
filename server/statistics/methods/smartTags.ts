import { Features } from '../../../src/core/rights/Features';
import { shopParam } from '../../core/params';
import { allow, may, type Right } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { stockIn } from '../../core/records/ledger';
import { dateText, listRecords, pageOf, roundMoney } from '../../core/records/record';
import { reportShops } from '../../core/records/reportScope';
import { partyIds, partyOptions } from '../../customer/parties';
import { allStyles, type Style } from '../../goods/styleFilter';
import {
  lastDays,
  SALES_DAYS,
  type Suggestion,
  saveSmartTagRule,
  smartTagRule,
  suggestions,
} from '../../stock/replenishment';
import { byStyle, suggestedPage } from '../suggestedGoods';

const DAY_MS = 24 * 60 * 60 * 1000;
const WEEK = 7;

interface Sold {
  id: number;
  money: number;
  discount: number;
  num: number;
  day7salesNum: number;
  day30salesNum: number;
}

/** What each style sold in these shops, ever and in the last days. */
const soldStyles = (shops: number[], { unitId }: Session) =>
  rows<Sold>(
    `SELECT tenantSpuId id, sum(money) money, sum(discount) discount, sum(num) num,
       sum(CASE WHEN proDate >= ? THEN num ELSE 0 END) day7salesNum,
       sum(CASE WHEN proDate >= ? THEN num ELSE 0 END) day30salesNum
     FROM soldLine WHERE unitId = ? AND shopId IN (SELECT value FROM json_each(?))
     GROUP BY tenantSpuId`,
    lastDays(WEEK).startDate,
    lastDays(SALES_DAYS).startDate,
    unitId,
    JSON.stringify(shops),
  );

type Tag = 'hot' | 'popular' | 'regular';

/** The goods that sold in the last days, the best first, cut where the next tag begins. */
function tagged(tag: unknown, shops: number[], session: Session): Sold[] {
  const { hotRate, popularRate } = smartTagRule(session);
  const styles = allStyles(session);
  const sold = soldStyles(shops, session)
    .filter(({ id, day30salesNum }) => {
      const style = styles.get(id);
      return day30salesNum > 0 && style?.flag === 1 && !style.servFlag;
    })
    .sort((a, b) => b.day30salesNum - a.day30salesNum || a.id - b.id);
  const upTo = (percent: number) => Math.ceil((sold.length * percent) / 100);
  const ends: Record<Tag, [number, number?]> = {
    hot: [0, upTo(hotRate)],
    popular: [upTo(hotRate), upTo(popularRate)],
    regular: [upTo(popularRate)],
  };
  return sold.slice(...(ends[tag as Tag] ?? refuse('没有这个标签')));
}

const purchasesOf = (shops: number[], { unitId }: Session) =>
  new Map(
    rows<{ id: number; purCount: number; lastPurDate: string }>(
      `SELECT tenantSpuId id, count(DISTINCT bill) purCount, max(proDate) lastPurDate FROM line
       WHERE kind = 'purchase' AND flag = 1 AND num > 0 AND unitId = ?
       AND shopId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId`,
      unitId,
      JSON.stringify(shops),
    ).map(({ id, ...purchases }) => [id, purchases]),
  );

/** What a style costs by the shop's own price type, for who may see that. */
function unitPriceOf(style: Form, session: Session) {
  const type = `stdprice${shopParam('default_stdprice', session) || 1}`;
  const right = (Features.goods as Record<string, string>)[type];
  return may(right, session) ? { unitPrice: Number(style[type]) || 0 } : {};
}

const ratio = (part: number, whole: number) =>
  whole > 0 ? Math.min(1, Math.max(0, Math.round((part / whole) * 10_000) / 10_000)) : undefined;

const sumOf = (skus: Suggestion[] = []) =>
  skus.reduce((sum, { replenishNum }) => sum + replenishNum, 0);

const tagGoods: Handler = (form, session) => {
  const shops = reportShops(form, session);
  const ofTag = tagged(form.tagName, shops, session);
  const ids = new Set(ofTag.map(({ id }) => id));
  const stock = stockIn(shops);
  const purchases = purchasesOf(shops, session);
  const suggested = byStyle(suggestions(shops, session, ids));
  const styles = allStyles(session);
  const today = Date.parse(dateText());
  const found = ofTag.map((sold): Form => {
    const style = styles.get(sold.id) as Style;
    const stockNum = roundMoney(stock.get(sold.id) ?? 0);
    const onSaleSince = Date.parse(String(style.marketDate || style.createdDate).slice(0, 10));
    return {
      id: sold.id,
      tenantSpuId: sold.id,
      name: style.name,
      code: style.code,
      docId: style.docId,
      day7salesNum: sold.day7salesNum,
      day30salesNum: sold.day30salesNum,
      stockNum,
      replenishNum: sumOf(suggested.get(sold.id)),
      ...unitPriceOf(style, session),
      totalDiscount: ratio(sold.money, sold.money + sold.discount),
      turnoverDays: Math.max(0, Math.round((stockNum * SALES_DAYS) / sold.day30salesNum)),
      sellThroughRate: ratio(sold.num, sold.num + Math.max(0, stockNum)),
      ...purchases.get(sold.id),
      marketDays: Math.max(0, Math.round((today - onSaleSince) / DAY_MS)),
    };
  });
  return { rows: found, total: found.length };
};

/** Styles of which more should be ordered, with their colours and sizes; of a tag or of all goods. */
const replenishment: Handler = ({ tagName, shopId, ...form }, session) => {
  const shops = reportShops({ shopIds: form.shopIds ?? shopId }, session);
  const ofTag = tagName ? new Set(tagged(tagName, shops, session).map(({ id }) => id)) : undefined;
  const found = suggestions(shops, session, ofTag);
  return suggestedPage(found, ({ replenishNum }) => replenishNum, form, session);
};

/** Who orders goods may ask what to order, as may who analyses them. */
const mayReplenish: Right = (_form, session) => {
  const { purchase, purchaseOrder, diary } = Features;
  const rights = [purchase.add, purchaseOrder.add];
  return rights.some((right) => may(right, session)) ? [] : diary.goodsAnalyze;
};

const LOOK_BACK_DAYS = 180;

/** Who bought goods of the same class or brand, but never these. */
const likelyCustomers: Handler = ({ tenantSpuId, ...form }, session) => {
  const style = allStyles(session).get(Number(tenantSpuId)) ?? refuse('货品不存在');
  const isAlike = (field: 'classId' | 'brandId', other: Style) =>
    style[field] > 0 && other[field] === style[field];
  const alike = [...allStyles(session).values()].filter(
    (other) => isAlike('classId', other) || isAlike('brandId', other),
  );
  const bought = new Map(
    rows<{ id: number; num: number }>(
      `SELECT compId id, sum(num) num FROM line WHERE kind = 'sale' AND flag = 1 AND unitId = ?
       AND compId > 0 AND proDate >= ? AND tenantSpuId IN (SELECT value FROM json_each(?))
       AND compId NOT IN (SELECT compId FROM line WHERE kind = 'sale' AND flag = 1 AND tenantSpuId = ?)
       GROUP BY compId HAVING sum(num) > 0`,
      session.unitId,
      lastDays(LOOK_BACK_DAYS).startDate,
      JSON.stringify(alike.map(({ id }) => id)),
      style.id,
    ).map(({ id, num }) => [id, roundMoney(num)]),
  );
  const asked = { flag: 1, ids: [...bought.keys()].join() || '0' };
  const known = partyIds('sc_user_cust', asked, session);
  known.sort((a, b) => (bought.get(b) ?? 0) - (bought.get(a) ?? 0) || a - b);
  const shown = pageOf(known, form);
  const customers = new Map(
    listRecords(
      'sc_user_cust',
      { ids: shown.join() || '0' },
      session,
      partyOptions('sc_user_cust'),
    ).rows.map((customer) => [customer.id, customer]),
  );
  const [{ vxCaption }] = withCaptions(
    [{ classId: style.classId, brandId: style.brandId }],
    session,
  );
  return {
    rows: shown.map((id) => {
      const { userName, avatar, gender, rank, vxCaption: own }: Form = customers.get(id) ?? {};
      return {
        id,
        custId: id,
        userName,
        avatar,
        gender,
        rank,
        num: bought.get(id),
        vxCaption: { rank: own.rank, classId: vxCaption.classId },
      };
    }),
    total: known.length,
  };
};

const { diary, funcSetting } = Features;

export default {
  'vx-rofa-fetchSmartTagGoods': allow(diary.goodsAnalyze, tagGoods),
  'vx-rofa-fetchSpuReplenishmentList': allow(mayReplenish, replenishment),
  'vx-rofa-fetchSpuIntelligentCustomers': allow(diary.goodsAnalyze, likelyCustomers),
  'vx-rofa-getSmartTagRule': (_form, session) => smartTagRule(session),
  'vx-rofa-saveSmartTagRule': allow(funcSetting.setting, saveSmartTagRule),
} satisfies Record<string, Handler>;
