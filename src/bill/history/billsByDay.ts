import { sectionsByDay } from '../../components/list/sectionsByDay';
import type { BillHistoryRow } from './BillHistoryRow';
import type { HistoryListStore } from './HistoryListStore';

/** By business day, as long as the list stands in the order of days. */
export function billsByDay({ sortParams, dataSource }: HistoryListStore<BillHistoryRow>) {
  const isByDay = sortParams.some(({ key, enable }) => enable && key === 'proDate');
  return isByDay ? sectionsByDay(dataSource, ({ subTitle }) => subTitle) : undefined;
}
