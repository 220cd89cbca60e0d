import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import type { Font } from 'fontkit';
import { cellsOf, type Table } from '../records/tables';
import { sayDay, sayFigure } from '../texts/say';

const MARGIN = 40;
const SIZE = 9;
const LINE = 18;
const GAP = 8;

/** The first that has a letter draws it. */
const FONTS = ['NotoSansSC', 'NotoSansThai', 'NotoSansGeorgian', 'NotoSansKR'];

/** Stands for a letter that none of them has. */
const UNKNOWN = '□';

/** Part of a text whose letters one font draws. */
interface Run {
  font: string;
  text: string;
}

const files = new Map<string, Font>();

/** Most papers need only the first one. */
export function fontOf(name: string) {
  const known = files.get(name);
  if (known) return known;
  const { create }: typeof import('fontkit') = require('fontkit');
  const content = gunzipSync(readFileSync(join(__dirname, 'font', `${name}.ttf.gz`)));
  const font = create(content) as Font;
  files.set(name, font);
  return font;
}

interface Glyph extends Run {
  /** Of a text whose size is 1. */
  width: number;
}

const glyphs = new Map<string, Glyph>();

function glyphOf(letter: string): Glyph {
  const known = glyphs.get(letter);
  if (known) return known;
  const code = letter.codePointAt(0) as number;
  const name = FONTS.find((one) => fontOf(one).hasGlyphForCodePoint(code));
  if (!name) return glyphOf(UNKNOWN);
  const font = fontOf(name);
  const width = font.glyphForCodePoint(code).advanceWidth / font.unitsPerEm;
  const glyph = { font: name, text: letter, width };
  glyphs.set(letter, glyph);
  return glyph;
}

/** Signs of currencies that no font has. */
const WRITTEN: Record<string, string> = { '₽': 'RUB ', '៛': 'KHR ' };

const glyphsOf = (text: string) =>
  Array.from(
    text.replace(/[₽៛]/g, (sign) => WRITTEN[sign]),
    glyphOf,
  );

function runsOf(text: string): Run[] {
  const runs: Run[] = [];
  for (const { font, text: letter } of glyphsOf(text)) {
    const last = runs.at(-1);
    if (last?.font === font) last.text += letter;
    else runs.push({ font, text: letter });
  }
  return runs;
}

const widthOf = (text: string, size = SIZE) =>
  glyphsOf(text).reduce((sum, { width }) => sum + width * size, 0);

/** A text as shapes, for drawings that must look the same on machines without fonts. */
export function shapesOf(text: string, size: number) {
  let x = 0;
  const shapes = glyphsOf(text).map(({ font: name, text: letter, width }) => {
    const font = fontOf(name);
    const scale = size / font.unitsPerEm;
    const outline = font.glyphForCodePoint(letter.codePointAt(0) as number).path.toSVG();
    const shape = `<path transform="translate(${x}) scale(${scale} ${-scale})" d="${outline}"/>`;
    x += width * size;
    return shape;
  });
  return { shapes: shapes.join(''), width: x };
}

function cut(text: string, width: number) {
  if (widthOf(text) <= width) return text;
  const letters = [...text];
  while (letters.length && widthOf(`${letters.join('')}…`) > width) letters.pop();
  return `${letters.join('')}…`;
}

/** Each column gets room by its longest text, as far as the page has it. */
function columnWidths(cells: string[][], room: number) {
  const wanted = cells[0].map((_, column) =>
    Math.max(...cells.map((line) => Math.min(widthOf(line[column]), room / 2))),
  );
  const all = wanted.reduce((sum, width) => sum + width + GAP, 0);
  return wanted.map((width) => ((width + GAP) * room) / all);
}

/** What people read has their days, and no line break: in a name it is a blank here. */
const readable = (text: string) =>
  text.replace(/\b\d{4}-\d\d-\d\d\b/g, sayDay).replace(/\s+/g, ' ');

/** A table on paper, with the letters that it shows. */
export function toPdf(table: Table): Buffer {
  const { PDFDocument }: { PDFDocument: typeof import('pdfkit') } = require('pdfkit');
  const paper = new PDFDocument({ size: 'A4', margin: 0, font: '', autoFirstPage: false });
  // It takes a font that is open too, which its types don't say.
  for (const name of FONTS) paper.registerFont(name, fontOf(name) as never);
  const write = (text: string, x: number, y: number, size = SIZE) => {
    let left = x;
    for (const run of runsOf(text)) {
      paper.font(run.font).fontSize(size);
      paper.text(run.text, left, y, { lineBreak: false, baseline: 'alphabetic' });
      left += widthOf(run.text, size);
    }
  };

  const head = table.columns.map((column) => column.title);
  const content = cellsOf(table);
  const lines = content.map((line) =>
    line.map((cell) => (typeof cell === 'number' ? sayFigure(String(cell)) : readable(cell))),
  );
  const isFigure = table.columns.map(
    (column, index) =>
      column.isFigure ||
      content.every((line) => typeof line[index] === 'number' || line[index] === ''),
  );
  const [width, height] = [595.28, 841.89];
  const widths = columnWidths([head, ...lines], width - 2 * MARGIN);
  const writeLine = (line: string[], y: number) => {
    let x = MARGIN;
    for (const [column, text] of line.entries()) {
      const room = widths[column] - GAP;
      const shown = cut(text, room);
      write(shown, isFigure[column] ? x + room - widthOf(shown) : x, y);
      x += widths[column];
    }
  };

  const title = MARGIN + 20;
  const rule = title + LINE + 6;
  const perPage = Math.floor((height - MARGIN - rule - LINE) / LINE);
  const count = Math.max(1, Math.ceil(lines.length / perPage));
  for (let page = 0; page < count; page += 1) {
    paper.addPage();
    write(readable(table.title), MARGIN, title, 14);
    writeLine(head, title + LINE + 2);
    paper
      .moveTo(MARGIN, rule)
      .lineTo(width - MARGIN, rule)
      .lineWidth(0.5)
      .stroke();
    const shown = lines.slice(page * perPage, (page + 1) * perPage);
    for (const [index, line] of shown.entries()) writeLine(line, rule + LINE * (index + 1) - 4);
    write(`${page + 1} / ${count}`, width / 2 - 10, height - MARGIN / 2);
  }
  paper.end();
  return paper.read();
}
