import { barcode as barcodes, qrcode } from 'receiptline';
import { FONTS, textWidth } from './labelText';

const sideOf = (name: string) =>
  Number(Object.entries(FONTS).find(([, known]) => String(known) === name)?.[0]);

const escaped = (text: string) =>
  text.replace(/[&<>]/g, (letter) => `&#${letter.charCodeAt(0)};`).replaceAll(' ', '\u00a0');

const rect = (x: number, y: number, width: number, height: number) =>
  `M${x},${y}h${width}v${height}h${-width}z`;

const path = (rects: string[]) => `<path d="${rects.join('')}"/>`;

function bars([, width, , height, x, y, ...data]: string[]) {
  const code = { type: 'code128', data: data.join(' '), hri: false } as const;
  const { widths } = barcodes.generate({ ...code, width: Number(width), height: Number(height) });
  let from = Number(x);
  // Spaces and bars take turns, beginning with the margin.
  return path(
    widths.flatMap((own, place) => {
      from += own;
      return place % 2 ? [rect(from - own, Number(y), own, Number(height))] : [];
    }),
  );
}

function squares([, x, y, , , , cell]: string[], data: string) {
  const side = Number(cell);
  const rows = qrcode.generate({ data, type: 'qrcode', cell: side, level: 'm' });
  return path(
    rows.flatMap((row, line) =>
      [...row].flatMap((isDark, place) =>
        isDark ? [rect(Number(x) + place * side, Number(y) + line * side, side, side)] : [],
      ),
    ),
  );
}

/** Rows of dots, eight in two letters. */
function dots([, bytes, , x, y, data]: string[]) {
  const row = Number(bytes) * 2;
  return path(
    [...data].flatMap((letter, place) =>
      [8, 4, 2, 1].flatMap((bit, at) =>
        Number.parseInt(letter, 16) & bit
          ? [rect(Number(x) + (place % row) * 4 + at, Number(y) + Math.floor(place / row), 1, 1)]
          : [],
      ),
    ),
  );
}

function drawn([command, ...words]: string[], next: string) {
  if (command === 'TEXT') {
    const [font, , x, y, ...rest] = words;
    const text = rest.join(' ');
    const side = sideOf(font);
    // A letter stands on its line, a command names its upper edge.
    const place = `x="${x}" y="${Number(y) + side * 0.85}" font-size="${side}" textLength="${textWidth(text, side)}"`;
    return `<text ${place} lengthAdjust="spacingAndGlyphs">${escaped(text)}</text>`;
  }
  if (command === 'EG') return dots([command, ...words]);
  if (command !== 'BARCODE') return '';
  return words[0] === 'QR' ? squares(words, next.replace('MA,', '')) : bars(words);
}

const labelsOf = (text: string) => text.split(/^(?=! )/m);

/** How often a label printer prints each of them. */
export const labelCounts = (text: string) =>
  labelsOf(text).map((label) => Number(label.split(/\s/)[5]));

/** Labels as a label printer would draw them: a picture each, however many copies there are. */
export function labelPictures(text: string): string[] {
  return labelsOf(text).map((label) => {
    const lines = label.split('\r\n').map((line) => line.split(' '));
    const height = lines[0][4];
    const width = lines.find(([command]) => command === 'PAGE-WIDTH')?.[1];
    const content = lines.map((words, place) => drawn(words, lines[place + 1]?.join(' ') ?? ''));
    return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" font-family="monospace">${content.join('')}</svg>`;
  });
}

export const isLabelText = (text: string) => text.startsWith('! ');
