import type { DateBounds } from '../../components/filter/dateBounds';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { type TextKey, t } from '../../core/texts/i18n';

/** What the goods picker can be narrowed by. */
export const SlideFilterKeys = {
  DATE: 'marketDate',
  BRAND: 'brandId',
  PROVIDER: 'suppId',
  SEASON: 'season',
  STOCKNUM: 'stockNum',
  SPECIAL: 'special',
  originId: 'originId',
  inspecterId: 'inspecterId',
  execStdId: 'execStdId',
  safetyCatId: 'safetyCatId',
  gradeId: 'gradeId',
  liningId: 'liningId',
  styleId: 'styleId',
  salePrice: 'salePrice',
} as const;

/** Where the device keeps which of them the panel shows. */
export const UI_CONFIG_STORAGE_KEY = 'commonGoodsSelectionFilters';

const WITHOUT = -99;

const TITLES: Record<string, TextKey> = {
  [SlideFilterKeys.BRAND]: 'brand',
  [SlideFilterKeys.PROVIDER]: 'provider',
  [SlideFilterKeys.SEASON]: 'season',
  [SlideFilterKeys.liningId]: 'material',
  [SlideFilterKeys.styleId]: 'goodsStyle',
  [SlideFilterKeys.gradeId]: 'grade',
  [SlideFilterKeys.safetyCatId]: 'safetyCategory',
  [SlideFilterKeys.execStdId]: 'execStandard',
  [SlideFilterKeys.originId]: 'placeOfOrigin',
  [SlideFilterKeys.inspecterId]: 'inspector',
};

/** The items of the panel, in their order. Those in the table are chosen on a page of their own. */
export function slideFilters(): SlideFilterItem[] {
  const { DateType, DropDownType, RangeInput, RadioType } = FilterType;
  const { DATE, STOCKNUM, SPECIAL, salePrice } = SlideFilterKeys;
  const chosen = Object.entries(TITLES).map(([key, title]) => ({
    key,
    title: t(title),
    filterType: DropDownType,
    options: [],
    showNoItem: true,
  }));
  return [
    { key: DATE, title: t('marketDate'), filterType: DateType, showExt: true },
    ...chosen.slice(0, 3),
    {
      key: STOCKNUM,
      title: t('inventory'),
      filterType: RadioType,
      options: [{ key: 'hasStock', title: t('onlyInStock') }],
    },
    {
      key: SPECIAL,
      title: t('specialPrice'),
      filterType: RadioType,
      options: [
        { key: 1, title: t('On special offer') },
        { key: WITHOUT, title: t('Non-special price') },
      ],
    },
    { key: salePrice, title: t('Price range'), filterType: RangeInput },
    ...chosen.slice(3),
  ];
}

/** What the panel's filters were set to, by `SlideFilterKeys`. */
export interface PanelValues {
  marketDate?: DateBounds;
  salePrice?: { min?: string; max?: string };
  stockNum?: string[];
  special?: number[];
  [chosen: string]: unknown;
}

const isGiven = (value: unknown): boolean => value !== undefined && value !== null;

/** What the confirmed values of the panel mean in a request. */
export function slideFilterParams(values: PanelValues): ListParams {
  const { marketDate, salePrice, stockNum, special, ...chosen } = values;
  const params = Object.entries(chosen).filter(
    ([, value]) => isGiven(value) && String(value) !== '-1',
  );
  return {
    ...Object.fromEntries(params),
    ...(marketDate?.start && { marketDateStart: marketDate.start }),
    ...(marketDate?.end && { marketDateEnd: marketDate.end }),
    ...(salePrice?.min && { stdpriceGte: salePrice.min }),
    ...(salePrice?.max && { stdpriceLte: salePrice.max }),
    ...(stockNum?.length && { stockNumGt: 0 }),
    ...(isGiven(special?.[0]) && { special: Number(special?.[0]) === WITHOUT ? '0' : '1' }),
  };
}
