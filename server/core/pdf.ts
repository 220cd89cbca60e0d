import { deflateSync } from 'node:zlib';
import { cellsOf, type Table } from './tables';

const PAGE = { width: 595, height: 842 };
const MARGIN = 40;
const SIZE = 9;
const LINE = 18;
const GAP = 8;

/** Latin letters are half as wide as Chinese ones. */
const widthOf = (text: string, size: number) =>
  [...text].reduce((width, letter) => width + (letter < '\u0080' ? 0.5 : 1), 0) * size;

function cut(text: string, width: number) {
  if (widthOf(text, SIZE) <= width) return text;
  const letters = [...text];
  while (letters.length && widthOf(`${letters.join('')}…`, SIZE) > width) letters.pop();
  return `${letters.join('')}…`;
}

/** The font has Chinese and Latin letters, and no emoji. */
const inFont = (text: string) => text.replace(/[\u{10000}-\u{10ffff}]|\u200d|\ufe0f/gu, '');

const hex = (text: string) => Buffer.from(inFont(text), 'utf16le').swap16().toString('hex');

const show = (text: string, x: number, y: number, size = SIZE) =>
  `BT /F ${size} Tf ${x.toFixed(1)} ${y} Td <${hex(text)}> Tj ET`;

/** Each column gets room by its longest text, as far as the page has it. */
function columnWidths(cells: string[][]) {
  const room = PAGE.width - 2 * MARGIN;
  const wanted = cells[0].map((_, column) =>
    Math.max(...cells.map((line) => Math.min(widthOf(line[column], SIZE), room / 2))),
  );
  const all = wanted.reduce((sum, width) => sum + width + GAP, 0);
  return wanted.map((width) => ((width + GAP) * room) / all);
}

function drawPages(table: Table) {
  const head = table.columns.map(({ title }) => title);
  const content = cellsOf(table);
  const cells = [head, ...content.map((line) => line.map(String))];
  const widths = columnWidths(cells);
  const isNumber = head.map((_, column) =>
    content.every((line) => typeof line[column] === 'number' || line[column] === ''),
  );
  const drawLine = (line: string[], y: number) => {
    let x = MARGIN;
    return line.map((text, column) => {
      const shown = cut(text, widths[column] - GAP);
      const indent = isNumber[column] ? widths[column] - GAP - widthOf(shown, SIZE) : 0;
      x += widths[column];
      return show(shown, x - widths[column] + indent, y);
    });
  };
  const top = PAGE.height - MARGIN - 20;
  const perPage = Math.floor((top - MARGIN - 2 * LINE) / LINE);
  const count = Math.max(1, Math.ceil(content.length / perPage));
  return Array.from({ length: count }, (_, page) => {
    const lines = cells.slice(1 + page * perPage, 1 + (page + 1) * perPage);
    const rule = top - LINE - 6;
    return [
      show(table.title, MARGIN, top, 14),
      ...drawLine(head, top - LINE - 2),
      `0.5 w ${MARGIN} ${rule} m ${PAGE.width - MARGIN} ${rule} l S`,
      ...lines.flatMap((line, index) => drawLine(line, rule - LINE * (index + 1) + 4)),
      show(`${page + 1} / ${count}`, PAGE.width / 2 - 10, MARGIN / 2),
    ].join('\n');
  });
}

/** A table on paper. Its Chinese font is one that every reader has, so the file holds none. */
export function toPdf(table: Table) {
  const pages = drawPages(table);
  const pageIds = pages.map((_, index) => 6 + 2 * index);
  const objects: (string | Buffer)[] = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pageIds.map((id) => `${id} 0 R`).join(' ')}]
/MediaBox [0 0 ${PAGE.width} ${PAGE.height}] /Resources << /Font << /F 3 0 R >> >> >>`,
    `<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UTF16-H
/DescendantFonts [4 0 R] >>`,
    `<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light /W [1 95 500]
/CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 4 >> /FontDescriptor 5 0 R >>`,
    `<< /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /FontBBox [-25 -254 1000 880]
/ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >>`,
    ...pages.flatMap((content, index) => {
      const packed = deflateSync(content);
      const head = `<< /Length ${packed.length} /Filter /FlateDecode >>\nstream\n`;
      return [
        `<< /Type /Page /Parent 2 0 R /Contents ${pageIds[index] + 1} 0 R >>`,
        Buffer.concat([Buffer.from(head), packed, Buffer.from('\nendstream')]),
      ];
    }),
  ];
  const parts = [Buffer.from('%PDF-1.4\n')];
  let length = parts[0].length;
  const places = objects.map((object, index) => {
    const place = length;
    const text = [`${index + 1} 0 obj\n`, object, '\nendobj\n'].map((part) => Buffer.from(part));
    parts.push(...text);
    length += text.reduce((sum, part) => sum + part.length, 0);
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const size = objects.length + 1;
  const index = `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`;
  const end = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${length}\n%%EOF\n`;
  return Buffer.concat([...parts, Buffer.from(index + end)]);
}
