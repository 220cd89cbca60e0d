import dayjs from 'dayjs';
import { noValueKey } from '../../components/filter/SlideFilterChooseStore';
import type { Json } from '../../core/Json';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { styleColumn } from '../../db/GoodsQuery';
import type { SqlCondition } from '../../db/SqlCondition';

export type PriceColumn =
  'stdprice1' | 'stdprice2' | 'stdprice3' | 'stdprice4' | 'stdprice5' | 'purPrice';

interface Wanted {
  /** The values of the filter panel by key. */
  filters: Json;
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

function priceBetween(range: Json, { priceColumn, specialPriceColumn }: Wanted) {
  const { min, max } = range ?? {};
  if (!NumberUtl.isNumber(min) && !NumberUtl.isNumber(max)) return;
  const parameters = {
    minPrice: NumberUtl.isNumber(min) ? Number(min) : Number.MIN_SAFE_INTEGER,
    maxPrice: NumberUtl.isNumber(max) ? Number(max) : Number.MAX_SAFE_INTEGER,
  };
  const price = styleColumn(priceColumn, specialPriceColumn);
  return { where: `${price} BETWEEN :minPrice AND :maxPrice`, parameters };
}

const CONDITIONS: Record<string, (value: Json, wanted: Wanted) => SqlCondition | undefined> = {
  marketDate: ({ start, end }) => ({
    where: 'spu.marketDate BETWEEN :marketStart AND :marketEnd',
    parameters: {
      marketStart: start ? dayjs(start).valueOf() : 0,
      marketEnd: end ? dayjs(end).valueOf() : Number.MAX_SAFE_INTEGER,
    },
  }),
  priceRange: priceBetween,
  brandId: columnIs('brandId'),
  season: columnIs('season'),
  suppId: (value, { supplierId }) => (supplierId ? undefined : columnIs('suppId')(value)),
  specialPrice: (choice) =>
    choice?.length ? { where: `spu.special = ${choice[0] === '1' ? 1 : 0}` } : undefined,
};

/** What narrows the list among the values of the filter panel. */
export function chosenFilters({ marketDate, ...values }: Json): Json {
  const { start, end } = marketDate ?? {};
  // One of the days is enough: all since then, or until then.
  const days = {
    ...(start && { start: `${start} 00:00:00` }),
    ...(end && { end: `${end} 23:59:59` }),
  };
  const filters = { ...values, ...((start || end) && { marketDate: days }) };
  const narrows = ([key, value]: [string, Json]) =>
    CONDITIONS[key]?.(value, { filters, priceColumn: 'stdprice1' });
  return Object.fromEntries(Object.entries(filters).filter(narrows));
}

/** What the filters of the picker mean for the query of goods. */
export function goodsConditions(wanted: Wanted): SqlCondition | undefined {
  const { filters, withoutSpecials, supplierId } = wanted;
  const conditions = [
    withoutSpecials && { where: 'spu.special = 0' },
    ...Object.entries(filters).map(([key, value]) => CONDITIONS[key]?.(value, wanted)),
    supplierId && columnIs('suppId')(supplierId),
  ].filter((condition): condition is SqlCondition => Boolean(condition));
  if (!conditions.length) return;
  return {
    where: conditions.map(({ where }) => where).join(' AND '),
    parameters: Object.assign({}, ...conditions.map(({ parameters }) => parameters)),
  };
}
