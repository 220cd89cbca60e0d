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

const BYTE_ORDER_MARK = '\ufeff';

/** A spreadsheet would make 7 of 0007, 1.1 of 1.10, 200000 of 2E5, a day of 10-12, and forget the end of a long barcode. */
const LOOKS_LIKE_ANOTHER_NUMBER = /^(0\d+|\d+\.\d*0|\d+[eE]\d+|\d{12,}|\d{1,2}[-/]\d{1,2})$/;

function csvCell(content: string | number) {
  if (typeof content === 'number') return String(content);
  if (LOOKS_LIKE_ANOTHER_NUMBER.test(content)) return `"=""${content}"""`;
  // A spreadsheet would work out a text that begins like a formula.
  const text = /^[=+\-@\t\r]/.test(content) ? `'${content}` : content;
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** With the mark by which spreadsheets know that the letters aren't in the system's old encoding. */
export function toCsv(table: Table) {
  const lines = [table.columns.map(({ title }) => title), ...cellsOf(table)];
  return BYTE_ORDER_MARK + lines.map((cells) => cells.map(csvCell).join()).join('\r\n');
}
