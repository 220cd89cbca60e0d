import type { KeyboardTypeOptions } from 'react-native';
import { FilterType } from './FilterType';

export interface SlideFilterOption {
  key: string | number;
  title: string;
  name?: string;
}

/** What a page chose for an item. */
export interface PickedResult {
  key: string | number;
  name: string;
}

export interface SlideFilterItem {
  key: string;
  title: string;
  subTitle?: string;
  filterType: FilterType;
  /** The current value; what the screen gives first is the default. Its shape follows the kind. */
  // biome-ignore lint/suspicious/noExplicitAny: each kind has a shape of its own
  result?: any;
  // biome-ignore lint/suspicious/noExplicitAny: shops have options of their own
  datas?: any[];
  enableMutil?: boolean;
  showExt?: boolean;
  precision?: 'day' | 'hour' | 'minute' | 'second';
  dataType?: 'birthday' | (string & {});
  startDisabled?: boolean;
  dateClearOptions?: { start?: boolean; end?: boolean };
  dateType?: 'followUp' | (string & {});
  keyboardType?: KeyboardTypeOptions;
  maxLength?: number;
  isShowDefault?: boolean;
  placeholder?: { min?: string; max?: string };
  /** Which list the option page shows, when it isn't that of `key`. */
  searchKey?: string;
  isShow?: boolean;
  // biome-ignore lint/suspicious/noExplicitAny: colours or sizes, as their page gives them
  selectItems?: any[];
}

/** The value that the screen receives for an item. */
export function confirmedValue({ filterType, result, datas }: SlideFilterItem): unknown {
  switch (filterType) {
    case FilterType.RadioType:
    case FilterType.MutilSelectType:
      return [result || []].flat().map((entry) => entry?.key ?? entry);
    case FilterType.CheckBoxType:
      return Boolean(result);
    case FilterType.DropDownType:
      if (typeof result === 'number') return datas?.[result]?.key ?? -1;
      return result?.key ?? -1;
    case FilterType.Spu:
    case FilterType.GoodsClass:
    case FilterType.CustomerType:
    case FilterType.CustomerLabelType:
    case FilterType.ColorSize:
      return result?.key;
    default:
      return result;
  }
}

/** The current choice of an item whose value comes from a page, as text. */
export function pickedText({ result, datas }: SlideFilterItem): string {
  if (typeof result !== 'number') return result?.name ?? '';
  const option = datas?.[result];
  return option?.name ?? option?.title ?? '';
}
