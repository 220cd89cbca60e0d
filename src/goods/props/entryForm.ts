import { times } from '../../core/numbers/DecimalMath';
import type { FieldText } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { percentText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { PRICE_FIELDS, type PriceField, priceField } from '../editor/GoodsDetail';
import { GoodPropsType } from './GoodPropsType';
import { propsOf } from './propsOf';

/** A brand's factor of one price; absent while none was entered. */
export interface PriceFactor {
  title: string;
  key: PriceField;
  discount?: number;
}

export interface EditedEntry {
  typeId: string;
  /** "" for a new one. */
  itemId: number | string;
  codeName: string;
  rem: string;
  /** It is in use. */
  flags: boolean;
  isDef: boolean;
  priceTypeItems: ReadonlyMap<string, PriceFactor>;
  priceIntegerMethod: string;
  mantissa: number | string;
}

const SALE_PRICES = PRICE_FIELDS.filter((field) => field !== 'purPrice');

/** The factors in a brand's settings, for every price in use. */
export function priceFactors(propsText = ''): PriceFactor[] {
  const factors = propsOf({ props: propsText });
  const { priceList, availablePriceList } = stores.priceTypeStore;
  const inUse = availablePriceList.map(({ codeValue, codeName }) => ({
    key: priceField(codeValue),
    title: codeName,
  }));
  // Price types that couldn't be loaded aren't out of use: a save keeps their factors.
  const prices = priceList.length ? inUse : SALE_PRICES.map((key) => ({ key, title: '' }));
  const items = [{ key: 'purPrice' as const, title: t('purchasePrice') }, ...prices];
  return items.map((item) => ({ ...item, discount: factors[item.key] }));
}

export type EntryForm = ReturnType<typeof entryForm>;

/** An entry as it is saved. */
export function entryForm(entry: EditedEntry) {
  const { typeId, itemId, codeName, rem, priceTypeItems } = entry;
  const props: Record<string, unknown> = { isDef: entry.isDef ? '1' : '0' };
  if (String(typeId) === GoodPropsType.brand) {
    for (const key of [...SALE_PRICES, 'purPrice']) {
      const item = priceTypeItems.get(key);
      props[key] = item ? item.discount : 0;
    }
    props.priceIntegerMethod = entry.priceIntegerMethod;
    props.mantissa = entry.mantissa;
  }
  return {
    typeId,
    codeName,
    ...(itemId !== '' && { id: itemId, flag: entry.flags ? 1 : 0 }),
    rem,
    props: JSON.stringify(props),
  };
}

const NAMES: Record<string, TextKey> = { codeName: 'name', rem: 'remark' };

/** What the editor calls a field. */
export function entryText(field: string, { props, ...form }: EntryForm): FieldText | undefined {
  const factor = priceFactors(props).find(({ key }) => key === field);
  if (factor) {
    const value = percentText(times(Number(factor.discount) || 0, 100));
    return { name: spaced(factor.title, t('ratio')), value };
  }
  if (field === 'flag') return t('isStartUse');
  const name = NAMES[field];
  return name && { name: t(name), value: form[field as keyof typeof form] };
}
