/** What a file shows: a list as people read it. */
export interface Table {
  title: string;
  /** Figures stand at the right; numbers are some by themselves. */
  columns: { field: string; title: string; isFigure?: boolean }[];
  rows: Readonly<Record<string, unknown>>[];
}

export const cellsOf = ({ columns, rows }: Table): (string | number)[][] =>
  rows.map((row) =>
    columns.map(({ field }) => {
      const cell = row[field] ?? '';
      return typeof cell === 'number' ? cell : String(cell);
    }),
  );
