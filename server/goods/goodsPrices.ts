import { DictType } from '../../src/db/DictType';
import { PRICE_FIELDS, type PriceField, type Prices } from '../../src/goods/editor/GoodsDetail';
import { derivedPrice } from '../../src/goods/prices/derivedPrice';
import { ruledPrice, ruleInForce } from '../../src/goods/prices/rules/storedRule';
import { priceScale, shopParam } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { onWrite } from '../core/records/db';
import { find, records } from '../core/records/record';

/** Settings that lie in a record as text. */
export function configOf(given: unknown): Form {
  if (typeof given !== 'string') return given ?? {};
  try {
    return JSON.parse(given) ?? {};
  } catch {
    return {};
  }
}

const isOn = (code: string, session: Session) => shopParam(code, session) === '1';

/** By which ratios the shop works out its prices, and from which one: the first scheme in use counts. */
function scheme(form: Form, session: Session) {
  const { suppId, brandId, classId, purPrice, tagPrice } = form;
  if (Number(suppId) && isOn('init_price_from_supp_purprice', session)) {
    return { base: purPrice, ratios: find('sc_org_supp', suppId, session)?.calcPriceConfig };
  }
  if (Number(brandId) && isOn('enable_province_proxy', session)) {
    const brand = records('sc_dict', { typeId: DictType.brand, codeValue: brandId }, session)[0];
    return { base: tagPrice, ratios: brand?.props };
  }
  if (Number(classId) && isOn('init_price_from_spu_class_price_rule', session)) {
    return { base: purPrice, ratios: find('dres_style_class', classId, session)?.calcPriceConfig };
  }
  return undefined;
}

type PriceRules = Map<number, ReturnType<typeof ruleInForce>>;

let known = new Map<string, PriceRules>();
onWrite((kind) => {
  if (!kind || kind === 'sc_dict') known = new Map();
});

const readRules = (session: Session): PriceRules =>
  new Map(
    records('sc_dict', { typeId: DictType.priceType, flag: 1 }, session).map(
      ({ codeValue, props }) => [codeValue, ruleInForce(configOf(props), session.shopId)],
    ),
  );

/** The rules of the price types, by which all new goods of a delivery are priced. */
function priceRules(session: Session) {
  const key = `${session.unitId} ${session.shopId}`;
  const rules = known.get(key) ?? readRules(session);
  known.set(key, rules);
  return rules;
}

/** What the rules of the price types make of a typed price. That one stays as it was typed. */
function pricesByRules(form: Form, session: Session): Prices {
  const rules = priceRules(session);
  function priceOf(codeValue: number): number | undefined {
    const typed = Number(form[`stdprice${codeValue}`]);
    if (typed > 0) return typed;
    const rule = rules.get(codeValue);
    if (!rule || !(Number(rule.discount) || Number(rule.fixedNum))) return undefined;
    const isFromFirst = Number(rule.srcPriceType) === 1;
    if (isFromFirst && codeValue === 1) return undefined;
    const base = isFromFirst ? priceOf(1) : Number(form.purPrice);
    return base ? ruledPrice(base, rule, priceScale(session)) : undefined;
  }

  const derived = [...rules.keys()].flatMap((codeValue): [PriceField, number][] => {
    const field = `stdprice${codeValue}` as PriceField;
    const price = Number(form[field]) > 0 ? undefined : priceOf(codeValue);
    return price === undefined ? [] : [[field, price]];
  });
  return Object.fromEntries(derived);
}

/**
 * The prices that follow from the supplier, the brand or the class, or else by the rules of the price
 * types; those that follow from nothing are absent.
 */
export function derivedPrices(form: Form, session: Session): Prices {
  const found = scheme(form, session);
  const { priceIntegerMethod: method, mantissa, ...ratios } = configOf(found?.ratios);
  const hasRatios = PRICE_FIELDS.some((field) => Number(ratios[field]));
  if (!found || !hasRatios) return pricesByRules(form, session);
  if (!(Number(found.base) > 0)) return {};
  const derived = PRICE_FIELDS.flatMap((field): [PriceField, number][] => {
    const ratio = Number(ratios[field]);
    if (!ratio) return [];
    return [[field, derivedPrice(found.base, { ratio, method, mantissa }, priceScale(session))]];
  });
  return Object.fromEntries(derived);
}
