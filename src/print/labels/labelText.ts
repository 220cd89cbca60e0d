import { barcode as barcodes } from 'receiptline';
import { printable } from '../paper/printable';
import type { TagTemplate } from '../TagTemplate';

/** Dots of a millimetre. */
export const DOTS = 8;
/** Side of a Chinese character; others take half of it in width. */
export const FONT = 24;

const MARGIN = 12;
const GAP = 12;
const LINE_GAP = 4;
const CODE_HEIGHT = { least: 32, most: 72 };
const QR_CELL = 4;
const DARKNESS = 1;
const SPEED = 3;

export interface Label {
  /** What it says, each with its prefix. */
  texts: string[];
  barcode?: string;
  count: number;
}

type Size = Pick<TagTemplate, 'width' | 'high'> &
  Partial<
    Pick<TagTemplate, 'marginTop' | 'leftSize' | 'lineMarginBottom' | 'contrast' | 'speed'>
  > & {
    isStacked?: boolean;
  };

const letterWidth = (letter: string) => (letter.charCodeAt(0) < 0x80 ? FONT / 2 : FONT);
export const textWidth = (text: string) =>
  [...text].reduce((width, letter) => width + letterWidth(letter), 0);

/** A line break would begin a command. */
const inOneLine = (text: string) => printable(text).trim();

/** Pieces of a text that fit into the width. */
function wrapped(text: string, width: number) {
  const pieces = [''];
  for (const letter of text) {
    if (textWidth(pieces[pieces.length - 1] + letter) > width) pieces.push('');
    pieces[pieces.length - 1] += letter;
  }
  return pieces;
}

/** Texts stand side by side where they fit, unless each has a row of its own. */
function inRows(texts: string[], width: number, isStacked = false) {
  const rows: { x: number; text: string }[][] = [];
  let end = width;
  for (const text of texts.flatMap((each) => wrapped(inOneLine(each), width))) {
    const x = isStacked || end + GAP + textWidth(text) > width ? 0 : end + GAP;
    if (!x) rows.push([]);
    rows[rows.length - 1].push({ x, text });
    end = x + textWidth(text);
  }
  return rows;
}

/** The widest bars that fit; none for what such a code can't say. */
function barWidth(data: string, width: number) {
  if (!/^[\x20-\x7e]+$/.test(data)) return;
  const { length } = barcodes.generate({ data, type: 'code128', width: 1, height: 1, hri: false });
  return [2, 1].find((bar) => length * bar <= width);
}

function codeCommands(data: string, { x, y, width, height }: Record<string, number>) {
  const bar = barWidth(data, width);
  if (!bar) return [`BARCODE QR ${x} ${y} M 2 U ${QR_CELL}`, `MA,${data}`, 'ENDQR'];
  const { least, most } = CODE_HEIGHT;
  const barHeight = Math.min(Math.max(height - FONT - LINE_GAP, least), most);
  return [
    `BARCODE 128 ${bar} 1 ${barHeight} ${x} ${y} ${data}`,
    `TEXT ${FONT} 0 ${x} ${y + barHeight + LINE_GAP} ${data}`,
  ];
}

/** The commands for one label and its copies. The barcode goes before texts that find no room. */
export function labelText({ texts, barcode, count }: Label, size: Size): string {
  const pageWidth = Number(size.width) * DOTS;
  const pageHeight = Number(size.high) * DOTS;
  // Margins below 0 move the print as far as the label's edge.
  const left = Math.max(MARGIN + Math.round(Number(size.leftSize ?? 0)), 0);
  const top = Math.max(MARGIN + Math.round(Number(size.marginTop ?? 0)), 0);
  const width = pageWidth - left - MARGIN;
  const lineGap = Math.max(LINE_GAP + Math.round(Number(size.lineMarginBottom ?? 0)), 0);
  const lineHeight = FONT + lineGap;
  const data = inOneLine(barcode ?? '');

  const codeSpace = data ? CODE_HEIGHT.least + LINE_GAP + FONT : 0;
  const room = Math.floor((pageHeight - top - codeSpace + LINE_GAP) / lineHeight);
  const rows = inRows(texts, width, size.isStacked).slice(0, Math.max(room, 0));
  const y = top + rows.length * lineHeight;
  return [
    `! 0 200 200 ${pageHeight} ${count}`,
    `PAGE-WIDTH ${pageWidth}`,
    `CONTRAST ${size.contrast ?? DARKNESS}`,
    `SPEED ${size.speed ?? SPEED}`,
    ...rows.flatMap((row, place) =>
      row.map(({ x, text }) => `TEXT ${FONT} 0 ${left + x} ${top + place * lineHeight} ${text}`),
    ),
    ...(data ? codeCommands(data, { x: left, y, width, height: pageHeight - y - MARGIN / 2 }) : []),
    'FORM',
    'PRINT',
    '',
  ].join('\r\n');
}
