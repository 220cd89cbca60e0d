import { divide, round, times } from '../../../core/numbers/DecimalMath';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { randomUuid } from '../../../platform/randomUuid';
import type { PriceType } from '../PriceTypeStore';
import { flagsFor, modeIn, PrecisionMode } from './PrecisionMode';
import {
  ALL_SHOPS,
  type PriceTypeProps,
  ruleInForce,
  type StoredRule,
  storedRulesOf,
} from './storedRule';

/** A rule as the editors hold it. */
export interface PriceRule {
  /** Made anew with each conversion, and never stored. */
  ruleId: string;
  shopIds?: 'all' | number[];
  /** "0" for the purchase price, "1" for the first price type. */
  srcPriceType: string;
  fixedNum: number;
  /** In percent. */
  discount: number | string;
  precisionMode: PrecisionMode;
  mantissa?: number;
}

/** A price type as the editors hold it. */
export interface PriceTypeForm extends Omit<PriceType, 'flag' | 'props'> {
  flag: boolean;
  props: Omit<PriceTypeProps, 'shopRules'> & { shopRules: PriceRule[] };
}

/** Ratios keep their fraction in shops without decimals too. */
const RATIO_DECIMALS = 4;

export const percentOf = (ratio: unknown) => round(times(Number(ratio) || 0, 100), RATIO_DECIMALS);
export const ratioOf = (percent: unknown) => divide(Number(percent) || 0, 100);

/** One digit, or nothing. */
export const mantissaOf = (value: unknown) =>
  /^\d$/.test(String(value ?? '')) ? Number(value) : undefined;

function shopsIn(text?: string): PriceRule['shopIds'] {
  if (!text) return undefined;
  return text === ALL_SHOPS ? 'all' : text.split(',').map(Number);
}

function shopText(shopIds: PriceRule['shopIds']) {
  return shopIds === 'all' ? ALL_SHOPS : (shopIds ?? []).join(',');
}

export function toScreen(rule: StoredRule): PriceRule {
  if (!rule) throw new Error('Invalid shop rule');
  const { shopIds, srcPriceType, fixedNum, discount, mantissa } = rule;
  return {
    ruleId: randomUuid(),
    shopIds: shopsIn(shopIds),
    srcPriceType: String(srcPriceType || 0),
    fixedNum: Number(fixedNum) || 0,
    discount: percentOf(discount),
    precisionMode: modeIn(rule),
    mantissa: mantissaOf(mantissa),
  };
}

function toStored(rule: PriceRule): StoredRule {
  if (!rule) throw new Error('Invalid UI shop rule');
  const { shopIds, srcPriceType, fixedNum, discount, precisionMode, mantissa } = rule;
  return {
    shopIds: shopText(shopIds),
    srcPriceType: Number(srcPriceType),
    fixedNum: String(fixedNum),
    discount: ratioOf(discount),
    ...flagsFor(precisionMode),
    ...(mantissa !== undefined && { mantissa }),
  };
}

/** Fields of a price type that hold its one rule, where it has no list of them. */
const PLAIN_FIELDS = ['srcPriceType', 'fixedNum', 'discount', 'mantissa'];

function withoutPlainRule(props: PriceTypeProps): PriceTypeProps {
  const isRest = ([key]: [string, unknown]) =>
    !PLAIN_FIELDS.includes(key) && !Object.values<string>(PrecisionMode).includes(key);
  return Object.fromEntries(Object.entries(props).filter(isRest));
}

/** Rules that can't be read can't be saved either: it throws. */
export function readProps({ props }: PriceType): PriceTypeProps {
  if (typeof props === 'object') return props ?? {};
  return props ? JSON.parse(props) : {};
}

/** Whether the price is worked out. A rule that can't be read is none. */
export function hasRule(priceType: PriceType) {
  try {
    return Boolean(ruleInForce(readProps(priceType)));
  } catch {
    return false;
  }
}

export function convertApiDataToUIData(record?: PriceType): PriceTypeForm {
  if (!record) throw new Error('Invalid input data');
  const props = readProps(record);
  return {
    ...record,
    flag: Boolean(record.flag),
    props: { ...withoutPlainRule(props), shopRules: storedRulesOf(props).map(toScreen) },
  };
}

export function convertUIDataToApiData(form?: PriceTypeForm): PriceType {
  if (!form) throw new Error('Invalid input data');
  const flag = Number(form.flag);
  const { shopRules, ...props } = form.props ?? {};
  const rules = shopRules && { shopRules: shopRules.map(toStored) };
  return { ...form, flag, props: JSON.stringify({ ...props, ...rules, isShow: flag }) };
}

/** The prices from which others can follow. */
export function sourcePrices() {
  const first = stores.priceTypeStore.availablePriceList.find(({ codeValue }) => codeValue === 1);
  return [
    { key: '0', title: t('purchasePrice') },
    ...(first ? [{ key: '1', title: first.codeName }] : []),
  ];
}

export const getPriceTypeLabel = (srcPriceType: number | string) =>
  sourcePrices().find(({ key }) => key === String(srcPriceType))?.title ?? '';

export function getShopNamesDisplayText(shopIds: PriceRule['shopIds']) {
  if (shopIds === 'all') return t('allShops');
  if (!shopIds?.length) return t('noSelectedShops');
  const { allShops } = stores.shopManageStore;
  const names = shopIds.map((id) => allShops.find((shop) => String(shop.id) === String(id))?.name);
  return names.filter(Boolean).join(',');
}
