import { makeAutoObservable, observableRef } from 'mobx';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { writtenDay } from '../../core/texts/writtenDay';

export interface DateSpan {
  start: { dateString: string };
  end: { dateString: string };
}

export interface FilterOption {
  key: string | number;
  displayName: string;
  // biome-ignore lint/suspicious/noExplicitAny: screens keep fields of their own in their options
  [field: string]: any;
}

export interface StepOption {
  key: string | number;
  title: string;
  parentKey?: string | number;
  subData?: StepOption[];
}

export interface StepSection {
  parent: StepOption;
  data: StepOption[];
}

/** One item of the filter bar: what may be chosen, and what is. */
export class FilterBarModel {
  key = '';
  type: 'date' | 'one' | 'mutil' = 'one';
  displayName: string | { startStr: string; endStr: string } = '';
  isActiveItem = false;
  currentSelectedKey?: string | number;
  /** None means all time. */
  currentSelectedDateRange?: DateSpan;
  dataSource: FilterOption[] = [];
  enableMulti = false;
  /** The key that stands for no filter. */
  defaultKey?: string | number;
  multiStepDataSource?: StepSection[];

  constructor() {
    makeAutoObservable(this, {
      key: false,
      type: false,
      dataSource: false,
      enableMulti: false,
      defaultKey: false,
      multiStepDataSource: false,
      currentSelectedDateRange: observableRef,
    });
  }

  dateDisplayName(): string | { startStr: string; endStr: string } {
    const range = this.currentSelectedDateRange;
    if (!range) return t('allTime');
    const { dateString: start } = range.start;
    const [startStr, endStr] = [writtenDay(start), writtenDay(range.end.dateString)];
    if (startStr === endStr) return `${startStr} ${DateUtl.getWeekFromDate(start)}`;
    return { startStr, endStr };
  }
}
