import { DateUtl } from '../../core/numbers/DateUtl';

export interface DaySection<Row> {
  /** "2026-12-23" */
  key: string;
  data: Row[];
}

/** Rows under the day of each, in the order in which the list has them. */
export function sectionsByDay<Row>(
  rows: readonly Row[],
  timeOf: (row: Row) => string,
): DaySection<Row>[] {
  const days = new Map<string, Row[]>();
  for (const row of rows) {
    const day = DateUtl.dateStr(timeOf(row));
    const known = days.get(day);
    if (known) known.push(row);
    else days.set(day, [row]);
  }
  return Array.from(days, ([key, data]) => ({ key, data }));
}
