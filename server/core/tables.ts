import type { Form } from './session';

/** What a file shows: a list as people read it. */
export interface Table {
  title: string;
  columns: { field: string; title: string }[];
  rows: Form[];
}

export const cellsOf = ({ columns, rows }: Table): (string | number)[][] =>
  rows.map((row) => columns.map(({ field }) => row[field] ?? ''));

const BYTE_ORDER_MARK = '\ufeff';

function csvCell(content: string | number) {
  if (typeof content === 'number') return String(content);
  // A spreadsheet would work out a text that begins like a formula.
  const text = /^[=+\-@\t\r]/.test(content) ? `'${content}` : content;
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** With the mark by which spreadsheets know that the letters aren't in the system's old encoding. */
export function toCsv(table: Table) {
  const lines = [table.columns.map(({ title }) => title), ...cellsOf(table)];
  return BYTE_ORDER_MARK + lines.map((cells) => cells.map(csvCell).join()).join('\r\n');
}
