import type { KeyboardTypeOptions } from 'react-native';
import type { DateBounds } from './dateBounds';
import { FilterType } from './FilterType';
import type { ShopChoice } from './useShopSelect';

export interface SlideFilterOption {
  key: string | number;
  title: string;
  name?: string;
}

/** What a page chose for an item; several keys are joined by ",". */
export interface PickedResult {
  key: string | number;
  name: string;
}

interface Fields {
  key: string;
  title: string;
  subTitle?: string;
  // biome-ignore lint/suspicious/noExplicitAny: shops have options of their own
  options?: any[];
  enableMulti?: boolean;
  showExt?: boolean;
  precision?: 'day' | 'hour' | 'minute' | 'second';
  dataType?: 'birthday' | (string & {});
  startDisabled?: boolean;
  dateType?: 'followUp' | (string & {});
  keyboardType?: KeyboardTypeOptions;
  maxLength?: number;
  isShowDefault?: boolean;
  placeholder?: { min?: string; max?: string };
  /** Which list the option page shows, when it isn't that of `key`. */
  searchKey?: string;
  isShow?: boolean;
  /** What has none of them can be chosen too. */
  showNoItem?: boolean;
  // biome-ignore lint/suspicious/noExplicitAny: colours or sizes, as their page gives them
  selectItems?: any[];
}

export interface RangeItem extends Fields {
  filterType: FilterType.RangeInput;
  result?: { min?: string; max?: string };
}

/** Its value is chosen on a page of its own. */
export interface PageItem extends Fields {
  filterType:
    | FilterType.DropDownType
    | FilterType.Spu
    | FilterType.GoodsClass
    | FilterType.CustomerType
    | FilterType.CustomerLabelType
    | FilterType.ColorSize;
  result?: PickedResult;
}

/**
 * `result` is the current value; what the screen gives first is the default. Its shape follows the
 * kind, and nothing is always `undefined`.
 */
export type SlideFilterItem =
  | RangeItem
  | PageItem
  | (Fields & { filterType: FilterType.DateType; result?: DateBounds })
  | (Fields & { filterType: FilterType.InputType; result?: string })
  | (Fields & {
      filterType: FilterType.RadioType | FilterType.MultiSelectType;
      result?: SlideFilterOption[];
    })
  | (Fields & { filterType: FilterType.CheckBoxType; result?: boolean })
  | (Fields & { filterType: FilterType.MultiSelectShop; result?: ShopChoice });

/** What changes while the user works on an item. */
export type SlideFilterChoice = Pick<SlideFilterItem, 'result' | 'selectItems'>;

export const withChoice = (item: SlideFilterItem, choice: SlideFilterChoice) =>
  ({ ...item, ...choice }) as SlideFilterItem;

/** The value that the screen receives for an item: `undefined` for nothing, an empty list for no option. */
export function confirmedValue(item: SlideFilterItem): unknown {
  switch (item.filterType) {
    case FilterType.RadioType:
    case FilterType.MultiSelectType:
      return (item.result ?? []).map(({ key }) => key);
    case FilterType.CheckBoxType:
      return Boolean(item.result);
    case FilterType.DateType:
    case FilterType.InputType:
    case FilterType.RangeInput:
    case FilterType.MultiSelectShop:
      return item.result;
    default:
      return item.result?.key;
  }
}
