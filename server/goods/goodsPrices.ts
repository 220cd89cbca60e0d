import { DictType } from '../../src/db/DictType';
import {
  PRICE_FIELDS,
  type PriceField,
  type Prices,
  priceField,
} from '../../src/goods/editor/GoodsDetail';
import { derivedPrice } from '../../src/goods/prices/derivedPrice';
import type { PriceIntegerMethod } from '../../src/goods/prices/PriceIntegerMethod';
import { ruledPrice, ruleInForce, type StoredRule } from '../../src/goods/prices/rules/storedRule';
import type { Fields } from '../core/forms/form';
import { priceScale, shopParam } from '../core/params';
import type { Session } from '../core/people/session';
import { onWrite } from '../core/records/db';
import { find, records } from '../core/records/record';

/** By what prices are worked out: ratios for each of them, or the rules of a price type. */
interface PriceConfig extends Prices, StoredRule {
  priceIntegerMethod?: PriceIntegerMethod;
  autoCountSalesPrice?: number | string;
  shopRules?: StoredRule[];
}

/** From what prices follow. */
export type PriceSource = Fields<PriceField | 'tagPrice' | 'suppId' | 'brandId' | 'classId'>;

/** Settings that lie in a record as text. */
export function configOf(given: unknown): PriceConfig {
  if (typeof given !== 'string') return given ?? {};
  try {
    return JSON.parse(given) ?? {};
  } catch {
    return {};
  }
}

const isOn = (code: string, session: Session) => shopParam(code, session) === '1';

interface Scheme {
  parameter: string;
  /** Whose ratios count, and for which price. */
  owner: 'suppId' | 'brandId' | 'classId';
  base: 'purPrice' | 'tagPrice';
  ratios: (id: unknown, session: Session) => unknown;
}

/** By whose ratios a shop can work out its prices: the first one in use counts. */
const SCHEMES: Scheme[] = [
  {
    parameter: 'init_price_from_supp_purprice',
    owner: 'suppId',
    base: 'purPrice',
    ratios: (id, session) => find('sc_org_supp', id, session)?.calcPriceConfig,
  },
  {
    parameter: 'enable_province_proxy',
    owner: 'brandId',
    base: 'tagPrice',
    ratios: (codeValue, session) =>
      records('sc_dict', { typeId: DictType.brand, codeValue }, session)[0]?.props,
  },
  {
    parameter: 'init_price_from_spu_class_price_rule',
    owner: 'classId',
    base: 'purPrice',
    ratios: (id, session) => find('dres_style_class', id, session)?.calcPriceConfig,
  },
];

type PriceRules = Map<number, ReturnType<typeof ruleInForce>>;

let known = new Map<number, PriceRules>();
onWrite((kind) => {
  if (!kind || kind === 'sc_dict') known = new Map();
});

const readRules = (session: Session): PriceRules =>
  new Map(
    records('sc_dict', { typeId: DictType.priceType, flag: 1 }, session).map(
      ({ codeValue, props }) => [codeValue, ruleInForce(configOf(props))],
    ),
  );

/** The rules of the price types, by which all new goods of a delivery are priced. */
function priceRules(session: Session) {
  const rules = known.get(session.unitId) ?? readRules(session);
  known.set(session.unitId, rules);
  return rules;
}

/** What the rules of the price types make of a typed price. That one stays as it was typed. */
function pricesByRules(form: PriceSource, session: Session): Prices {
  const rules = priceRules(session);
  function priceOf(codeValue: number): number | undefined {
    const typed = Number(form[priceField(codeValue)]);
    if (typed > 0) return typed;
    const rule = rules.get(codeValue);
    if (!rule || !(Number(rule.discount) || Number(rule.fixedNum))) return undefined;
    const isFromFirst = Number(rule.srcPriceType) === 1;
    if (isFromFirst && codeValue === 1) return undefined;
    const base = isFromFirst ? priceOf(1) : Number(form.purPrice);
    return base ? ruledPrice(base, rule, priceScale(session)) : undefined;
  }

  const derived = [...rules.keys()].flatMap((codeValue): [PriceField, number][] => {
    const field = priceField(codeValue);
    const price = Number(form[field]) > 0 ? undefined : priceOf(codeValue);
    return price === undefined ? [] : [[field, price]];
  });
  return Object.fromEntries(derived);
}

/**
 * The prices that follow from the supplier, the brand or the class, or else by the rules of the price
 * types; those that follow from nothing are absent.
 */
export function derivedPrices(form: PriceSource, session: Session): Prices {
  const found = SCHEMES.find(
    ({ owner, parameter }) => Number(form[owner]) && isOn(parameter, session),
  );
  const {
    priceIntegerMethod: method,
    mantissa,
    ...ratios
  } = configOf(found?.ratios(form[found.owner], session));
  const hasRatios = PRICE_FIELDS.some((field) => Number(ratios[field]));
  if (!found || !hasRatios) return pricesByRules(form, session);
  const base = form[found.base];
  if (!(Number(base) > 0)) return {};
  const derived = PRICE_FIELDS.flatMap((field): [PriceField, number][] => {
    const ratio = Number(ratios[field]);
    if (!ratio) return [];
    return [[field, derivedPrice(base, { ratio, method, mantissa }, priceScale(session))]];
  });
  return Object.fromEntries(derived);
}

/** What follows from the changes that somebody makes to goods: the editor shows it while he types. */
export function pricesAfter(changed: PriceSource, old: PriceSource, session: Session): Prices {
  const scheme = SCHEMES.find(({ parameter }) => isOn(parameter, session));
  if (!scheme) {
    const sources = (['purPrice', 'stdprice1'] as const).filter(
      (name) => Number(changed[name]) > 0,
    );
    const found = sources.map((name) => derivedPrices({ [name]: changed[name] }, session));
    return Object.assign({}, ...found);
  }
  const { owner, base } = scheme;
  if (!(owner in changed) && !(base in changed)) return {};
  const { [owner]: id, [base]: price } = { ...old, ...changed };
  return Number(id) ? derivedPrices({ [owner]: id, [base]: price }, session) : {};
}
