import { useState } from 'react';
import { CellGrid } from '../../components/picker/CellGrid';
import { shopNow } from '../../core/numbers/DateUtl';
import { MIN_YEAR, maxYear } from './yearBounds';

interface Props {
  chosen?: string;
  onChoose: (year: string) => void;
}

const PAGE = 12;

/** Years to choose from, twelve at a time. */
export function YearGrid({ chosen, onChoose }: Props) {
  const pageOf = (year: number) => Math.floor((year - MIN_YEAR) / PAGE);
  const [page, setPage] = useState(() => pageOf(Number(chosen) || shopNow().getFullYear()));
  const first = MIN_YEAR + page * PAGE;
  const last = Math.min(first + PAGE - 1, maxYear());
  const years = Array.from({ length: last - first + 1 }, (_, index) => String(first + index));
  const turn = (step: -1 | 1) => setPage(Math.min(Math.max(page + step, 0), pageOf(maxYear())));
  return (
    <CellGrid
      title={`${first} - ${last}`}
      cells={years.map((year) => ({ key: year, title: year }))}
      chosen={chosen}
      onChoose={onChoose}
      onTurn={turn}
    />
  );
}
