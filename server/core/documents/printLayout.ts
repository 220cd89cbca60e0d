import { isAccented, spelledSign } from '../../../src/print/paper/knownSigns';
import { escaped } from '../../../src/print/paper/markup';
import { printable } from '../../../src/print/paper/printable';
import { wrapped } from '../../../src/print/paper/wrapped';

export interface Cell {
  text: string;
  align?: 'left' | 'center' | 'right';
  isStrong?: boolean;
  /** Its room in the line: a longer text goes on below, between two words. */
  width?: number;
}

export interface Column {
  /** Its share of the line. */
  weight: number;
  /** With less, its texts would be broken where nobody can read them. */
  least: number;
  /** With this, none of its texts needs a second line. */
  most: number;
}

/** Vowels above a Thai letter take no room, and the letter as much as a Latin or Cyrillic one. */
const widthOf = (letter: string): number => {
  if (/\p{M}/u.test(letter)) return 0;
  if (isAccented(letter)) return 1;
  const spelled = spelledSign(letter);
  if (spelled) return textWidth(spelled);
  return letter < '\x80' || /[\p{Script=Thai}\p{Script=Cyrillic}]/u.test(letter) ? 1 : 2;
};

/** Printers give everything else the width of two. */
export const textWidth = (text: string) =>
  [...text].reduce((sum, letter) => sum + widthOf(letter), 0);

/** A blank stands on the side to which the text doesn't lean. */
function cellMarkup({ align = 'left', isStrong, width = Number.POSITIVE_INFINITY, ...cell }: Cell) {
  const text = printable(cell.text);
  const fits = (piece: string) => textWidth(piece) <= width;
  const lines = fits(text) ? [text] : wrapped(text, fits);
  const shown = lines
    .map((piece, place) => {
      const own = isStrong && piece ? `"${escaped(piece)}"` : escaped(piece);
      // After a full line printers go on below by themselves.
      const isEnded = place === lines.length - 1 || textWidth(piece) === width;
      return isEnded ? own : `${own}\\n`;
    })
    .join('');
  if (align === 'center') return shown;
  return align === 'left' ? `${shown} ` : ` ${shown}`;
}

export const line = (...cells: Cell[]) => `|${cells.map(cellMarkup).join('|')}|`;

export const centered = (text: string, size = '') => `${size}${escaped(text)}`;

/** The same for a text of any length, of which no word is broken. */
export const centeredLines = (text: string, width: number, size = '') =>
  wrapped(text, (piece) => textWidth(piece) <= width).map((piece) => centered(piece, size));

/** Printers draw rules in many ways, but all have this sign. */
export const rule = (width: number) => `${'\\-'.repeat(width)} |`;

/**
 * The widths of columns that share a line, or nothing if they don't fit. None gets less than it needs,
 * and none keeps what it doesn't need while another has to break its texts.
 */
export function columnWidths(columns: Column[], width: number): number[] | undefined {
  const gaps = columns.length - 1;
  let room = width - gaps;
  if (columns.reduce((sum, { least }) => sum + least, 0) > room) return;
  const fixed = new Map<Column, number>();
  for (;;) {
    const free = columns.filter((column) => !fixed.has(column));
    const weights = free.reduce((sum, { weight }) => sum + weight, 0);
    const shareOf = ({ weight }: Column) => (room * weight) / weights;
    const short = free.filter((column) => shareOf(column) < column.least);
    const isTight = free.some((column) => shareOf(column) < column.most);
    const rich = isTight ? free.filter((column) => shareOf(column) > column.most) : [];
    if (!short.length && !rich.length) {
      const widths = columns.map((column) => fixed.get(column) ?? Math.floor(shareOf(column)));
      const rest = width - gaps - widths.reduce((sum, own) => sum + own, 0);
      // What rounding leaves goes to the widest, where it is seen least.
      widths[widths.indexOf(Math.max(...widths))] += rest;
      return widths;
    }
    for (const column of short.length ? short : rich) {
      const own = short.length ? column.least : column.most;
      fixed.set(column, own);
      room -= own;
    }
  }
}

/** Columns in as few lines as they need, each with its widths. */
export function columnLines<Own extends Column>(columns: Own[], width: number) {
  const lines: { columns: Own[]; widths: number[] }[] = [];
  let left = columns;
  while (left.length) {
    let count = left.length;
    let widths = columnWidths(left, width);
    while (!widths && count > 1) {
      count -= 1;
      widths = columnWidths(left.slice(0, count), width);
    }
    lines.push({ columns: left.slice(0, count), widths: widths ?? [width] });
    left = left.slice(count);
  }
  return lines;
}

/** Lines below each other that share their columns. */
export const table = (widths: number[], lines: string[]) => [
  `{width:${widths.join(' ')}}`,
  ...lines,
  '{width:auto}',
];
