import { DictType } from '../src/db/DictType';
import { PRICE_FIELDS, type PriceField, type Prices } from '../src/goods/editor/GoodsDetail';
import { derivedPrice } from '../src/goods/prices/derivedPrice';
import { priceScale, shopParam } from './params';
import { find, records } from './record';
import type { Form, Session } from './session';

function configOf(given: unknown): Form {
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

/** The prices that follow from the supplier, the brand or the class; those without a ratio are absent. */
export function derivedPrices(form: Form, session: Session): Prices {
  const found = scheme(form, session);
  if (!found || !(Number(found.base) > 0)) return {};
  const { priceIntegerMethod: method, mantissa, ...ratios } = configOf(found.ratios);
  const derived = PRICE_FIELDS.flatMap((field): [PriceField, number][] => {
    const ratio = Number(ratios[field]);
    if (!ratio) return [];
    return [[field, derivedPrice(found.base, { ratio, method, mantissa }, priceScale(session))]];
  });
  return Object.fromEntries(derived);
}
