import { useState } from 'react';
import { shopNow } from '../../core/numbers/DateUtl';
import { i18n } from '../../core/texts/i18n';
import { CellGrid } from './CellGrid';

interface Props {
  /** The chosen month, as "2026-03". */
  chosen?: string;
  onChoose: (month: string) => void;
}

/** The months of a year. */
export function MonthGrid({ chosen, onChoose }: Props) {
  const [year, setYear] = useState(() => Number(chosen?.slice(0, 4)) || shopNow().getFullYear());
  const months = Array.from({ length: 12 }, (_, index) => ({
    key: `${year}-${String(index + 1).padStart(2, '0')}`,
    title: new Date(year, index).toLocaleDateString(i18n.locale, { month: 'short' }),
  }));
  return (
    <CellGrid
      title={String(year)}
      cells={months}
      chosen={chosen}
      onChoose={onChoose}
      onTurn={(step) => setYear(year + step)}
    />
  );
}
