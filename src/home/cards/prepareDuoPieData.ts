import type { PieEntry } from '../../components/picture/PieView';
import { plus } from '../../core/numbers/DecimalMath';

export interface DuoPieEntry extends PieEntry {
  value: number;
  /** A whole number; those of all slices make 100. */
  percent: number;
}

const MOST_SLICES = 4;

/** At most four slices, the last of which may stand for all that remain, with their percentages. */
export function prepareDuoPieData(entries: unknown, otherName = '其他'): DuoPieEntry[] {
  const given = Array.isArray(entries) ? (entries as PieEntry[]) : [];
  const sold = given
    .map((entry) => ({ ...entry, value: Number(entry.value) }))
    .filter(({ value }) => Number.isFinite(value) && value > 0);
  return withPercent(sold.length > MOST_SLICES ? merged(sold, otherName) : sold);
}

function merged<Entry extends PieEntry>(entries: Entry[], otherName: string) {
  const kept = entries.filter(({ label }) => label !== otherName).slice(0, MOST_SLICES - 1);
  const rest = entries.filter((entry) => !kept.includes(entry));
  const value = rest.reduce((sum, entry) => plus(sum, entry.value), 0);
  return [...kept, { label: otherName, value }] as (Entry & { value: number })[];
}

/** What rounding down leaves over goes to the largest fractions. */
function withPercent(entries: (PieEntry & { value: number })[]): DuoPieEntry[] {
  const total = entries.reduce((sum, { value }) => plus(sum, value), 0);
  const shares = entries.map(({ value }) => (value / total) * 100);
  const percents = shares.map(Math.floor);
  const missing = 100 - percents.reduce((sum, percent) => sum + percent, 0);
  const byFraction = shares
    .map((share, index) => ({ index, fraction: share - percents[index] }))
    .sort((a, b) => b.fraction - a.fraction);
  for (const { index } of byFraction.slice(0, missing)) percents[index] += 1;
  return entries.map((entry, index) => ({ ...entry, percent: percents[index] }));
}
