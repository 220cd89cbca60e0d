import type { ListParams } from '../../components/list/ListBaseStore';
import { DateUtl } from '../../core/numbers/DateUtl';
import { discountFrom } from '../../core/numbers/discount';
import { namesWhatIsPaid, paidPercent } from '../../core/texts/writtenDiscount';
import { FilterTypeOptionKey, NOT_SPECIAL, SALE_ENDED } from './goodsFilters';

interface Range {
  min?: string;
  max?: string;
}

/** The end that nobody entered is left open: sent as 0, it would let no goods through. */
const share = (written?: string) =>
  written ? discountFrom('percent', paidPercent(written)) : undefined;

/** What the values mean that the server knows by another name or in another form. */
// biome-ignore lint/suspicious/noExplicitAny: the panel's values have the shapes of their kinds
const MEANINGS: Record<string, (value: any) => ListParams> = {
  date: (days?: { start?: string; end?: string }) => ({
    marketDateStart: days?.start,
    marketDateEnd: days?.end,
  }),
  provider: (suppId) => ({ suppId }),
  flag: (isStopped) => ({ flag: isStopped ? '0' : undefined }),
  hiddenZeroStockNum: (isOn) => ({ hiddenZeroStockNum: isOn ? '1' : undefined }),
  [FilterTypeOptionKey.onlyShowSpecial]: (isOn) => (isOn ? { special: '1' } : {}),
  special: ([kind] = []) =>
    kind === undefined ? {} : { special: Number(kind) === NOT_SPECIAL ? '0' : '1' },
  discount(range?: Range) {
    // The more comes off, the less is paid.
    const [least, most] = namesWhatIsPaid() ? (['min', 'max'] as const) : (['max', 'min'] as const);
    return { discountGte: share(range?.[least]), discountLte: share(range?.[most]) };
  },
  salePrice: (range?: Range) => ({ stdpriceGte: range?.min, stdpriceLte: range?.max }),
  showWarning([kind] = []) {
    if (!kind) return {};
    if (kind !== SALE_ENDED) return { showWarning: 1 };
    return { saleEndDateLte: DateUtl.daysAgo(1) };
  },
  hasPic: ([kind] = []) => ({ hasPic: kind === undefined ? undefined : String(kind) }),
};

const isGiven = (value: unknown) =>
  value !== undefined && value !== null && value !== '' && String(value) !== '-1';

/** What the confirmed values of `goodsFilters` ask of the server. */
export function goodsFilterParams(values: Record<string, unknown>): ListParams {
  const params = Object.entries(values).flatMap(([key, value]) =>
    Object.entries(MEANINGS[key]?.(value ?? undefined) ?? { [key]: value }),
  );
  return Object.fromEntries(params.filter(([, value]) => isGiven(value)));
}
