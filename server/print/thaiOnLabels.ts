import type { Font } from 'fontkit';
import { FONTS, textWidth } from '../../src/print/labels/labelText';
import { THAI } from '../../src/print/paper/knownSigns';
import { fontOf } from '../core/documents/pdf';

/** So many times finer than the printer's dots, of which one is black when enough of it is. */
const FINER = 4;
const ENOUGH = (FINER * FINER) / 3;
const STEPS_OF_CURVE = 3;
/** How far its highest signs are above the line, and the lowest below it, in parts of the font's own size. */
const [TOP, BOTTOM] = [1.01, -0.27];

type Point = [x: number, y: number];

/** A place between points, of which those within bend the line. */
function between(points: Point[], part: number): Point {
  if (points.length === 1) return points[0];
  const next = points.slice(1).map(([x, y], place): Point => {
    const [fromX, fromY] = points[place];
    return [fromX + (x - fromX) * part, fromY + (y - fromY) * part];
  });
  return between(next, part);
}

/** The lines around the letters of a text, at the size of so many dots. */
function outlineOf(text: string, font: Font, side: number, width: number) {
  const scale = side / (TOP - BOTTOM) / font.unitsPerEm;
  const { glyphs, positions, advanceWidth } = font.layout(text);
  const narrower = Math.min(1, width / (advanceWidth * scale));
  const lines: [from: Point, to: Point][] = [];
  let left = 0;
  for (const [place, { path }] of glyphs.entries()) {
    const { xAdvance, xOffset, yOffset } = positions[place];
    const at = (x: number, y: number): Point => [
      (left + xOffset + x) * scale * narrower,
      (TOP * font.unitsPerEm - yOffset - y) * scale,
    ];
    let start: Point = [0, 0];
    let last = start;
    const draw = (to: Point) => {
      lines.push([last, to]);
      last = to;
    };
    for (const { command, args } of path.commands) {
      const points = args.flatMap((x, index) => (index % 2 ? [] : [at(x, args[index + 1])]));
      if (command === 'closePath') draw(start);
      else if (command === 'moveTo') [start, last] = [points[0], points[0]];
      else {
        const curve = [last, ...points];
        const steps = points.length > 1 ? STEPS_OF_CURVE : 1;
        for (let step = 1; step <= steps; step += 1) draw(between(curve, step / steps));
      }
    }
    left += xAdvance;
  }
  return lines;
}

/** Whether each of the dots of a text is black, row by row. */
function dotsOf(text: string, side: number, width: number) {
  const rows = Array.from({ length: side * FINER }, (): { x: number; turn: number }[] => []);
  for (const [[fromX, fromY], [toX, toY]] of outlineOf(text, fontOf('NotoSansThai'), side, width)) {
    const turn = Math.sign(toY - fromY);
    const [first, last] = [Math.min(fromY, toY), Math.max(fromY, toY)].map((y) =>
      Math.ceil(y * FINER - 0.5),
    );
    for (let row = Math.max(0, first); row < Math.min(last, rows.length); row += 1) {
      const part = ((row + 0.5) / FINER - fromY) / (toY - fromY);
      rows[row].push({ x: fromX + (toX - fromX) * part, turn });
    }
  }
  const black = Array.from({ length: side }, () => new Array<number>(width).fill(0));
  for (const [row, crossed] of rows.entries()) {
    crossed.sort((one, other) => one.x - other.x);
    let depth = 0;
    for (const [place, { x, turn }] of crossed.entries()) {
      depth += turn;
      const end = (depth && crossed[place + 1]?.x) || x;
      const [first, last] = [x, end].map((edge) => Math.ceil(edge * FINER - 0.5));
      for (let at = Math.max(0, first); at < Math.min(last, width * FINER); at += 1) {
        black[Math.floor(row / FINER)][Math.floor(at / FINER)] += 1;
      }
    }
  }
  return black.map((row) => row.map((count) => count >= ENOUGH));
}

const inHex = (row: boolean[]) =>
  Array.from({ length: Math.ceil(row.length / 8) }, (_, place) =>
    row
      .slice(place * 8, place * 8 + 8)
      .reduce((byte, isBlack, at) => byte + (isBlack ? 128 >> at : 0), 0)
      .toString(16)
      .padStart(2, '0'),
  ).join('');

const MOST_KNOWN = 1_000;
const known = new Map<string, string>();

/** Labels say the same words again and again. */
function drawn(text: string, side: number, width: number) {
  const key = `${side} ${text}`;
  const dots = known.get(key) ?? dotsOf(text, side, width).map(inHex).join('');
  if (known.size >= MOST_KNOWN) known.clear();
  known.set(key, dots);
  return dots;
}

/** Label printers have no Thai letters: they get the dots of which these are made. */
export const withThaiDrawn = (commands: string) =>
  commands.replace(
    /^TEXT (\d+) 0 (\d+) (\d+) (.*[\u0e00-\u0e7f][^\r\n]*)/gm,
    (_command, font: string, x: string, y: string, text: string) => {
      const side = Number(Object.entries(FONTS).find(([, name]) => String(name) === font)?.[0]);
      let left = Number(x);
      const runs = text.split(THAI).flatMap((run, place) => {
        const from = left;
        const width = textWidth(run, side);
        left += width;
        if (!run.trim()) return [];
        if (place % 2 === 0) return [`TEXT ${font} 0 ${from} ${y} ${run}`];
        return [`EG ${Math.ceil(width / 8)} ${side} ${from} ${y} ${drawn(run, side, width)}`];
      });
      return runs.join('\r\n');
    },
  );
