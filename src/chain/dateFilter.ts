import { action } from 'mobx';
import { FilterBarModel } from '../components/filter/FilterBarModel';
import { useNewDay } from '../components/filter/useNewDay';

/** An item of the filter bar that chooses days; without first and last one it begins with all time. */
export function dateFilter(first?: string, last = first) {
  const item = Object.assign(new FilterBarModel(), { key: 'date', type: 'date' as const });
  setDays(item, first, last);
  return item;
}

const setDays = action((item: FilterBarModel, start?: string, end?: string) => {
  if (start && end) {
    item.currentSelectedDateRange = { start: { dateString: start }, end: { dateString: end } };
  }
  item.displayName = item.dateDisplayName();
});

/** Of a page that stays open overnight. */
export function useDaysUpToToday(item: FilterBarModel, reload: () => unknown) {
  const { start, end } = item.currentSelectedDateRange ?? {};
  const days = { start: start?.dateString ?? '', end: end?.dateString ?? '' };
  useNewDay(days, (first, last) => {
    setDays(item, first, last);
    reload();
  });
}

/** The chosen days as the conditions of a field. */
export const chosenDays = (field: string, { currentSelectedDateRange: range }: FilterBarModel) =>
  range ? { [`${field}Gte`]: range.start.dateString, [`${field}Lte`]: range.end.dateString } : {};
