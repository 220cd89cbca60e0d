import { barcode as barcodes, qrcode } from 'receiptline';
import { isAccented, KOREAN, THAI } from '../paper/knownSigns';
import { printable } from '../paper/printable';
import { wrapped } from '../paper/wrapped';
import type { TagTemplate } from '../TagTemplate';

/** Dots of a millimetre. */
const DOTS = 8;
/** Sides of a Chinese character, others take half of it in width; and how printers call them. */
export const FONTS = { 24: 24, 16: 55 } as const;
type Font = keyof typeof FONTS;
const FONT = 24;

const MARGIN = 12;
const GAP = 12;
const LINE_GAP = 4;
const CODE_HEIGHT = { least: 32, most: 72 };
/** Finer ones no scanner in a shop reads. */
const BAR = 2;
const QR_CELLS = [4, 3, 2];
/** Between them stand texts whose bytes are Korean ones. */
export const KOREAN_ON = 'COUNTRY KOREA';
const KOREAN_OFF = 'COUNTRY CHINA';
const DARKNESS = 1;
const SPEED = 3;

export interface Label {
  /** What it says, each with its prefix. */
  texts: string[];
  /** The same without their prefixes, for small labels. */
  values?: string[];
  /** The place of the text that may be cut before another one is left out. */
  nameAt?: number;
  barcode?: string;
  /** Stands before the barcode's own letters. */
  codePrefix?: string;
  count: number;
}

type Size = Pick<TagTemplate, 'width' | 'high'> &
  Partial<
    Pick<TagTemplate, 'marginTop' | 'leftSize' | 'lineMarginBottom' | 'contrast' | 'speed'>
  > & {
    isStacked?: boolean;
  };

const isNarrow = (letter: string) => letter < '\x80' || isAccented(letter) || THAI.test(letter);

export const textWidth = (text: string, font = FONT) =>
  [...text.replace(/\p{M}/gu, '')].reduce(
    (width, letter) => width + (isNarrow(letter) ? font / 2 : font),
    0,
  );

/** A line break would begin a command. */
const inOneLine = (text: string) => printable(text).trim();

interface Piece {
  x: number;
  text: string;
  /** The text that it is a part of. */
  of: number;
}

/** Texts stand side by side where they fit, unless each has a row of its own. */
function inRows(texts: string[], width: number, font: number, isStacked = false) {
  const rows: Piece[][] = [];
  let end = width;
  for (const [of, whole] of texts.entries()) {
    const fits = (piece: string) => textWidth(piece, font) <= width;
    for (const text of wrapped(inOneLine(whole), fits)) {
      const x = isStacked || end + GAP + textWidth(text, font) > width ? 0 : end + GAP;
      if (!x) rows.push([]);
      rows[rows.length - 1].push({ x, text, of });
      end = x + textWidth(text, font);
    }
  }
  return rows;
}

/** Without its colour, size and price a label is no use; its goods are known by half of their name, too. */
function withShorterName(values: string[], nameAt: number): [string[], Font][] {
  const letters = Array.from(values[nameAt] ?? '');
  return letters.map((_letter, place) => {
    const left = letters.slice(0, letters.length - 1 - place).join('');
    const name = left && `${left.trimEnd()}…`;
    return [values.map((value, at) => (at === nameAt ? name : value)), 16];
  });
}

const hasBars = (data: string, width: number) =>
  /^[\x20-\x7e]+$/.test(data) &&
  barcodes.generate({ data, type: 'code128', width: BAR, height: 1, hri: false }).length <= width;

/** Squares for what bars can't say, at the right edge. */
function squaresFor(data: string, most: number) {
  const count = qrcode.generate({ data, type: 'qrcode', cell: 1, level: 'm' }).length;
  const cell = QR_CELLS.find((side) => side * count <= most) ?? QR_CELLS[QR_CELLS.length - 1];
  return { cell, side: cell * count };
}

/** Where everything stands. What finds no room is left out, the last first, and never the barcode. */
function layOut({ texts, values = texts, nameAt = -1, barcode }: Label, size: Size) {
  const pageWidth = Number(size.width) * DOTS;
  const pageHeight = Number(size.high) * DOTS;
  // Margins below 0 move the print as far as the label's edge.
  const left = Math.max(MARGIN + Math.round(Number(size.leftSize ?? 0)), 0);
  const top = Math.max(MARGIN + Math.round(Number(size.marginTop ?? 0)), 0);
  const all = pageWidth - left - MARGIN;
  const lineGap = Math.max(LINE_GAP + Math.round(Number(size.lineMarginBottom ?? 0)), 0);
  const data = inOneLine(barcode ?? '');
  const bars = data && hasBars(data, all);
  const squares = data && !bars ? squaresFor(data, pageHeight - top - MARGIN / 2) : undefined;
  const width = squares ? all - squares.side - GAP : all;
  const codeSpace = bars ? CODE_HEIGHT.least + LINE_GAP + FONT : 0;

  const tries: [string[], Font][] = [
    [texts, 24],
    [texts, 16],
    [values, 24],
    [values, 16],
  ];
  const layoutOf = ([shown, font]: (typeof tries)[number]) => {
    const lineHeight = font + lineGap;
    const room = Math.floor((pageHeight - top - codeSpace + LINE_GAP) / lineHeight);
    const rows = inRows(shown, width, font, size.isStacked);
    const leftOut = new Set(
      rows.slice(Math.max(room, 0)).flatMap((row) => row.map(({ of }) => of)),
    );
    if (shown[nameAt] === '') leftOut.add(nameAt);
    return { font, lineHeight, rows: rows.slice(0, Math.max(room, 0)), leftOut };
  };
  let best = layoutOf(tries[0]);
  for (const next of [...tries.slice(1), ...withShorterName(values, nameAt)]) {
    if (!best.leftOut.size) break;
    best = layoutOf(next);
  }
  return { ...best, pageWidth, pageHeight, left, top, width: all, data, squares };
}

/** The places of texts that a label of this size has no room for. */
export const leftOut = (label: Label, size: Size) => [...layOut(label, size).leftOut];

function codeCommands({ data, squares, ...page }: ReturnType<typeof layOut>, prefix = '') {
  const { left, top, width, rows, lineHeight, pageHeight } = page;
  if (!data) return [];
  if (squares) {
    const x = left + width - squares.side;
    return [`BARCODE QR ${x} ${top} M 2 U ${squares.cell}`, `MA,${data}`, 'ENDQR'];
  }
  const y = top + rows.length * lineHeight;
  const { least, most } = CODE_HEIGHT;
  const space = pageHeight - y - MARGIN / 2 - FONT - LINE_GAP;
  const barHeight = Math.min(Math.max(space, least), most);
  const whole = inOneLine(prefix + data);
  const shown = textWidth(whole) > width ? data : whole;
  return [
    `BARCODE 128 ${BAR} 1 ${barHeight} ${left} ${y} ${data}`,
    `TEXT ${FONTS[FONT]} 0 ${left} ${y + barHeight + LINE_GAP} ${shown}`,
  ];
}

function textCommands(text: string, font: Font, from: number, y: number) {
  let x = from;
  return text.split(KOREAN).flatMap((run, place) => {
    const command = `TEXT ${FONTS[font]} 0 ${x} ${y} ${run}`;
    x += textWidth(run, font);
    if (!run.trim()) return [];
    return place % 2 ? [KOREAN_ON, command, KOREAN_OFF] : [command];
  });
}

/** The commands for one label and its copies. */
export function labelText(label: Label, size: Size): string {
  const page = layOut(label, size);
  const { rows, font, lineHeight, left, top } = page;
  return [
    `! 0 200 200 ${page.pageHeight} ${label.count}`,
    `PAGE-WIDTH ${page.pageWidth}`,
    `CONTRAST ${size.contrast ?? DARKNESS}`,
    `SPEED ${size.speed ?? SPEED}`,
    ...rows.flatMap((row, place) =>
      row.flatMap(({ x, text }) => textCommands(text, font, left + x, top + place * lineHeight)),
    ),
    ...codeCommands(page, label.codePrefix),
    'FORM',
    'PRINT',
    '',
  ].join('\r\n');
}
