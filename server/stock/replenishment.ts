import {
  RefillBy,
  ReplenishmentType,
  ruleFault,
  type SmartTagRule,
  standardRule,
} from '../../src/statistics/tags/smartTagRule';
import { type Handler, refuse, type Session, writing } from '../core/people/session';
import { rows } from '../core/records/db';
import { dateText, daysAgo, roundMoney, saveSetting, settingOf } from '../core/records/record';
import { allStyles } from '../goods/styleFilter';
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
function missingNum({ soldNum, stockNum, lower, upper }: Need, rule: SmartTagRule) {
  const { type, refillBy, refillNum = 0 } = rule.replenishmentRule;
  const upTo = (wanted: number) => (wanted > 0 ? wanted - stockNum : 0);
  if (type !== ReplenishmentType.BySkuWarning) return upTo((soldNum / SALES_DAYS) * rule.planDays);
  if (stockNum >= lower) return 0;
  if (refillBy === RefillBy.Num) return refillNum;
  return upTo(refillBy === RefillBy.Lower ? lower : upper || lower);
}

/** How many whole pieces the next order should bring. */
export const suggestedNum = (need: Need, rule: SmartTagRule) =>
  Math.max(0, Math.ceil(roundMoney(missingNum(need, rule) - need.comingNum)));

export interface Suggestion extends Sku {
  stockNum: number;
  puringNum: number;
  movingNum: number;
  replenishNum: number;
}

/** All that these shops sold: what is missing doesn't depend on whose sales the buyer may look at. */
const soldSkus = (shops: number[], { unitId }: Session) =>
  rows<Sku & { num: number }>(
    `SELECT tenantSpuId, colorId, sizeId, sum(num) num FROM soldLine
     WHERE unitId = ? AND proDate BETWEEN ? AND ? AND shopId IN (SELECT value FROM json_each(?))
     GROUP BY tenantSpuId, colorId, sizeId HAVING sum(num) > 0`,
    unitId,
    ...Object.values(lastDays(SALES_DAYS)),
    JSON.stringify(shops),
  );

/**
 * The colours and sizes of which these shops should order more. Smart tags, the assistant's suggestions
 * and what a shop asks of its chain all ask here.
 */
export function suggestions(
  shops: number[],
  session: Session,
  /** Only these styles are asked about. */
  styleIds?: ReadonlySet<number>,
  rule = smartTagRule(session),
): Suggestion[] {
  const sold = new Map(soldSkus(shops, session).map((sku) => [skuKey(sku), sku]));
  const isByWarning = rule.replenishmentRule.type === ReplenishmentType.BySkuWarning;
  const bounds = new Map((isByWarning ? skuBounds(session) : []).map((sku) => [skuKey(sku), sku]));
  const asked: Map<string, Sku> = isByWarning ? bounds : sold;
  const styles = allStyles(session);
  const isMeant = (id: number) => {
    const style = styles.get(id);
    return style?.flag === 1 && !style.servFlag && (styleIds?.has(id) ?? true);
  };
  const known = new Set([...asked.values()].map(({ tenantSpuId }) => tenantSpuId));
  const ids = [...known].filter(isMeant);
  const meant = new Set(ids);
  const stock = new Map(
    rows<Sku & { num: number }>(
      `SELECT tenantSpuId, colorId, sizeId, sum(num) num FROM stock
       WHERE tenantSpuId IN (SELECT value FROM json_each(?))
       AND shopId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId, colorId, sizeId`,
      JSON.stringify(ids),
      JSON.stringify(shops),
    ).map((sku) => [skuKey(sku), sku.num]),
  );
  const open = openBy(openGoods(shops, session), skuKey);
  return [...asked].flatMap(([key, sku]) => {
    if (!meant.has(sku.tenantSpuId)) return [];
    const { puringNum = 0, movingNum = 0 } = open.get(key) ?? {};
    const { lower = 0, upper = 0 } = bounds.get(key) ?? {};
    const stockNum = roundMoney(stock.get(key) ?? 0);
    const soldNum = sold.get(key)?.num ?? 0;
    const need = { soldNum, stockNum, comingNum: puringNum + movingNum, lower, upper };
    const replenishNum = suggestedNum(need, rule);
    if (!replenishNum) return [];
    const { tenantSpuId, colorId, sizeId } = sku;
    return [{ tenantSpuId, colorId, sizeId, stockNum, puringNum, movingNum, replenishNum }];
  });
}
