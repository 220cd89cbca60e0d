import {
  RefillBy,
  ReplenishmentType,
  ruleFault,
  type SmartTagRule,
  standardRule,
} from '../../src/statistics/tags/smartTagRule';
import { shopParam } from '../core/params';
import { type Handler, refuse, type Session, writing } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { groupedBy } from '../core/records/groupedBy';
import { dateText, daysAgo, roundMoney, saveSetting, settingOf } from '../core/records/record';
import { allStyles, type Style } from '../goods/styleFilter';
import { skuBounds } from '../goods/warningBounds';
import { openBy, openGoods, type Sku, skuKey } from './openGoods';

/** Over how many days sales are looked at. */
export const SALES_DAYS = 30;

const SMART_TAG_RULE = 'smartTagRule';

export const smartTagRule = (session: Session): SmartTagRule => ({
  ...standardRule,
  ...settingOf(SMART_TAG_RULE, session),
});

/** Takes over the parts that a form names. */
export const saveSmartTagRule: Handler = writing((form, session) => {
  const rule = { ...smartTagRule(session), ...form } as SmartTagRule;
  if (ruleFault(rule)) refuse('智能标签设置不正确');
  const { hotRate, popularRate, planDays, replenishmentRule } = rule;
  const { type: given, refillBy, refillNum } = replenishmentRule;
  const type = given === 3 ? 3 : 2;
  const refill = Object.values(RefillBy).includes(refillBy as RefillBy) && { refillBy, refillNum };
  return saveSetting(SMART_TAG_RULE)(
    { hotRate, popularRate, planDays, replenishmentRule: { type, ...refill } },
    session,
  );
});

/** So many days, today included. */
export const lastDays = (days: number) => ({
  startDate: daysAgo(days - 1),
  endDate: dateText(),
});

interface Need {
  /** Sold in the last days. */
  soldNum: number;
  stockNum: number;
  /** Ordered, or sent by another shop. */
  comingNum: number;
  lower: number;
  upper: number;
}

/** How many pieces are missing, as if none were coming. */
function missingNum({ soldNum, stockNum, lower: bound, upper }: Need, rule: SmartTagRule) {
  const { type, refillBy, refillNum = 0 } = rule.replenishmentRule;
  const upTo = (wanted: number) => (wanted > 0 ? wanted - stockNum : 0);
  if (type !== ReplenishmentType.BySkuWarning) return upTo((soldNum / SALES_DAYS) * rule.planDays);
  // What sells is missing once there is none left, also where nobody has set a bound.
  const lower = bound || (soldNum > 0 ? 1 : 0);
  if (stockNum >= lower) return 0;
  if (refillBy === RefillBy.Num) return refillNum;
  return upTo(refillBy === RefillBy.Lower ? lower : upper || lower);
}

/** How many whole pieces the next order should bring. */
export const suggestedNum = (need: Need, rule: SmartTagRule) =>
  Math.max(0, Math.ceil(roundMoney(missingNum(need, rule) - need.comingNum)));

interface Stocked extends Sku {
  stockNum: number;
  orderNum: number;
  puringNum: number;
  movingNum: number;
}

export interface Suggestion extends Stocked {
  replenishNum: number;
}

/** All that a shop sold: what is missing doesn't depend on whose sales the buyer may look at. */
const soldSkus = ({ unitId, shopId }: Session) =>
  rows<Sku & { num: number }>(
    `SELECT tenantSpuId, colorId, sizeId, sum(num) num FROM soldLine
     WHERE unitId = ? AND proDate BETWEEN ? AND ? AND shopId = ?
     GROUP BY tenantSpuId, colorId, sizeId HAVING sum(num) > 0`,
    unitId,
    ...Object.values(lastDays(SALES_DAYS)),
    shopId,
  );

/** The colours and sizes of these styles. */
const skusOf = (styleIds: number[]) =>
  rows<Sku>(
    `SELECT json_extract(data, '$.tenantSpuId') tenantSpuId, json_extract(data, '$.colorId') colorId,
       json_extract(data, '$.sizeId') sizeId FROM rec
     WHERE kind = 'dres_style_detail' AND flag = 1
     AND json_extract(data, '$.tenantSpuId') IN (SELECT value FROM json_each(?))`,
    JSON.stringify(styleIds),
  );

const comingOf = ({ puringNum, movingNum }: Stocked) => puringNum + movingNum;

const lackingForOrders = (sku: Stocked) =>
  sku.orderNum && Math.ceil(roundMoney(sku.orderNum - sku.stockNum - comingOf(sku)));

/** What a style lacks as a whole: first of all the colours and sizes of which there is least. */
function shareOut(
  skus: Stocked[],
  { invWarnMin, invWarnMax }: Style,
  soldOf: (sku: Sku) => number,
  rule: SmartTagRule,
): Suggestion[] {
  const need = {
    soldNum: sum(skus.map(soldOf)),
    stockNum: sum(skus.map(({ stockNum }) => stockNum)),
    comingNum: sum(skus.map(comingOf)),
    lower: Number(invWarnMin) || 0,
    upper: Number(invWarnMax) || 0,
  };
  const expectedOf = (sku: Stocked) => sku.stockNum + comingOf(sku);
  let left = need.stockNum + need.comingNum + suggestedNum(need, rule);
  // Each gets up to the same number, and what can't be divided goes to what sells best.
  const fullestFirst = skus.toSorted(
    (a, b) => expectedOf(b) - expectedOf(a) || soldOf(a) - soldOf(b),
  );
  const nums = new Map<Stocked, number>();
  for (const [place, sku] of fullestFirst.entries()) {
    const lacking = roundMoney(left / (skus.length - place) - expectedOf(sku));
    const num = Math.max(0, Math.floor(lacking));
    nums.set(sku, num);
    left -= expectedOf(sku) + num;
  }
  return skus.map((sku) => ({ ...sku, replenishNum: nums.get(sku) ?? 0 }));
}

/**
 * The colours and sizes of which a shop should order more. Smart tags, the assistant's suggestions
 * and what a shop asks of its chain all ask here.
 */
export function suggestions(
  session: Session,
  /** Only these styles are asked about. */
  styleIds?: ReadonlySet<number>,
  rule = smartTagRule(session),
): Suggestion[] {
  const sold = new Map(soldSkus(session).map((sku) => [skuKey(sku), sku]));
  const isByWarning = rule.replenishmentRule.type === ReplenishmentType.BySkuWarning;
  // The shop keeps an eye on whole styles, or on their colours and sizes.
  const isByStyle = isByWarning && shopParam('rofa_inv_warning_mode', session) !== '2';
  const bounds = new Map((isByWarning ? skuBounds(session) : []).map((sku) => [skuKey(sku), sku]));
  const styles = allStyles(session);
  const isMeant = (id: number) => {
    const style = styles.get(id);
    return style?.flag === 1 && !style.servFlag && (styleIds?.has(id) ?? true);
  };
  const watched = () => [...styles.values()].filter(({ invWarnMin }) => Number(invWarnMin) > 0);
  const open = openBy(openGoods([session.shopId], session), skuKey);
  const ordered = [...open].filter(([, { orderNum }]) => orderNum > 0);
  const movedStyles = () =>
    [...sold, ...ordered].map(([, { tenantSpuId }]: [string, Sku]) => tenantSpuId);
  const asked: Sku[] = isByStyle
    ? skusOf([...watched().map(({ id }) => id), ...movedStyles()])
    : [...new Map<string, Sku>([...sold, ...bounds, ...ordered]).values()];
  const meant = asked.filter(({ tenantSpuId }) => isMeant(tenantSpuId));
  const stock = new Map(
    rows<Sku & { num: number }>(
      `SELECT tenantSpuId, colorId, sizeId, sum(num) num FROM stock
       WHERE tenantSpuId IN (SELECT value FROM json_each(?))
       AND shopId = ? GROUP BY tenantSpuId, colorId, sizeId`,
      JSON.stringify([...new Set(meant.map(({ tenantSpuId }) => tenantSpuId))]),
      session.shopId,
    ).map((sku) => [skuKey(sku), sku.num]),
  );
  const stocked = meant.map(({ tenantSpuId, colorId, sizeId }): Stocked => {
    const key = skuKey({ tenantSpuId, colorId, sizeId });
    const { puringNum = 0, movingNum = 0, orderNum = 0 } = open.get(key) ?? {};
    const stockNum = roundMoney(stock.get(key) ?? 0);
    return { tenantSpuId, colorId, sizeId, stockNum, puringNum, movingNum, orderNum };
  });
  const soldOf = (sku: Sku) => sold.get(skuKey(sku))?.num ?? 0;
  const found = isByStyle
    ? [...groupedBy(stocked, ({ tenantSpuId }) => tenantSpuId)].flatMap(([id, skus]) =>
        shareOut(skus, styles.get(id) as Style, soldOf, rule),
      )
    : stocked.map((sku) => {
        const { lower = 0, upper = 0 } = bounds.get(skuKey(sku)) ?? {};
        const need = { ...sku, soldNum: soldOf(sku), comingNum: comingOf(sku), lower, upper };
        return { ...sku, replenishNum: suggestedNum(need, rule) };
      });
  // Whatever the rule says, customers get what they have ordered.
  return found
    .map((sku) => ({ ...sku, replenishNum: Math.max(sku.replenishNum, lackingForOrders(sku)) }))
    .filter(({ replenishNum }) => replenishNum);
}
