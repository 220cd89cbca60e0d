import { noValueKey } from '../../components/filter/SlideFilterChooseStore';
import { shopDayMs } from '../../core/numbers/DateUtl';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { styleColumn } from '../../db/GoodsQuery';
import type { SqlCondition } from '../../db/SqlCondition';

export type PriceColumn =
  'stdprice1' | 'stdprice2' | 'stdprice3' | 'stdprice4' | 'stdprice5' | 'purPrice';

interface Range {
  min?: number | string;
  max?: number | string;
}

/** The values of the filter panel by key. */
export interface PickerFilters {
  marketDate?: { start?: string; end?: string };
  priceRange?: Range;
  brandId?: number;
  season?: number;
  suppId?: number;
  specialPrice?: string[];
}

interface Wanted {
  filters: PickerFilters;
  priceColumn: PriceColumn;
  /** What goods on special offer cost, where that is another price. */
  specialPriceColumn?: PriceColumn;
  /** Leaves out goods on special offer. */
  withoutSpecials?: boolean;
  /** Only the goods of this supplier, whatever the panel says. */
  supplierId?: number;
}

const columnIs =
  (column: string) =>
  (value: unknown): SqlCondition | undefined => {
    if (!NumberUtl.isNumber(value) || Number(value) === -1) return;
    const name = `filter_${column}`;
    const wanted = Number(value) === noValueKey ? 0 : Number(value);
    return { where: `spu.${column} = :${name}`, parameters: { [name]: wanted } };
  };

function priceBetween({ min, max }: Range, { priceColumn, specialPriceColumn }: Wanted) {
  if (!NumberUtl.isNumber(min) && !NumberUtl.isNumber(max)) return;
  const parameters = {
    minPrice: NumberUtl.isNumber(min) ? Number(min) : Number.MIN_SAFE_INTEGER,
    maxPrice: NumberUtl.isNumber(max) ? Number(max) : Number.MAX_SAFE_INTEGER,
  };
  const price = styleColumn(priceColumn, specialPriceColumn);
  return { where: `${price} BETWEEN :minPrice AND :maxPrice`, parameters };
}

const CONDITIONS: {
  [Key in keyof PickerFilters]-?: (
    value: NonNullable<PickerFilters[Key]>,
    wanted: Wanted,
  ) => SqlCondition | undefined;
} = {
  marketDate: ({ start, end }) => ({
    where: 'spu.marketDate BETWEEN :marketStart AND :marketEnd',
    parameters: {
      marketStart: start ? shopDayMs(start) : 0,
      marketEnd: end ? shopDayMs(end) : Number.MAX_SAFE_INTEGER,
    },
  }),
  priceRange: priceBetween,
  brandId: columnIs('brandId'),
  season: columnIs('season'),
  suppId: (value, { supplierId }) => (supplierId ? undefined : columnIs('suppId')(value)),
  specialPrice: (choice) =>
    choice.length ? { where: `spu.special = ${choice[0] === '1' ? 1 : 0}` } : undefined,
};

function conditionOf([key, value]: [string, unknown], wanted: Wanted) {
  const condition = CONDITIONS[key as keyof PickerFilters];
  return value === undefined || value === null ? undefined : condition?.(value as never, wanted);
}

/** What narrows the list among the values of the filter panel. */
export function chosenFilters({ marketDate, ...values }: PickerFilters): PickerFilters {
  const { start, end } = marketDate ?? {};
  // One of the days is enough: all since then, or until then.
  const days = {
    ...(start && { start: `${start} 00:00:00` }),
    ...(end && { end: `${end} 23:59:59` }),
  };
  const filters = { ...values, ...((start || end) && { marketDate: days }) };
  const wanted: Wanted = { filters, priceColumn: 'stdprice1' };
  return Object.fromEntries(Object.entries(filters).filter((entry) => conditionOf(entry, wanted)));
}

/** What the filters of the picker mean for the query of goods. */
export function goodsConditions(wanted: Wanted): SqlCondition | undefined {
  const { filters, withoutSpecials, supplierId } = wanted;
  const conditions = [
    withoutSpecials && { where: 'spu.special = 0' },
    ...Object.entries(filters).map((entry) => conditionOf(entry, wanted)),
    supplierId && columnIs('suppId')(supplierId),
  ].filter((condition): condition is SqlCondition => Boolean(condition));
  if (!conditions.length) return;
  return {
    where: conditions.map(({ where }) => where).join(' AND '),
    parameters: Object.assign({}, ...conditions.map(({ parameters }) => parameters)),
  };
}
