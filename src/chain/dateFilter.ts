import { FilterBarModel } from '../components/filter/FilterBarModel';

/** An item of the filter bar that chooses days; without first and last one it begins with all time. */
export function dateFilter(first?: string, last = first) {
  const item = Object.assign(new FilterBarModel(), { key: 'date', type: 'date' as const });
  if (first && last) {
    item.currentSelectedDateRange = { start: { dateString: first }, end: { dateString: last } };
  }
  item.displayName = item.dateDisplayName();
  return item;
}

/** The chosen days as the conditions of a field. */
export const chosenDays = (field: string, { currentSelectedDateRange: range }: FilterBarModel) =>
  range ? { [`${field}Gte`]: range.start.dateString, [`${field}Lte`]: range.end.dateString } : {};
