import type { Period } from '../periods';

/** What a tap on a day makes of a range: a first day alone gets its last one, a whole one begins anew. */
export function nextRange({ startDate, endDate }: Partial<Period>, day: string): Partial<Period> {
  if (!startDate || endDate) return { startDate: day };
  const [first, last] = [startDate, day].sort();
  return { startDate: first, endDate: last };
}
