import { deflateSync } from 'node:zlib';
import { TrueTypePart } from './font/TrueTypePart';
import { cellsOf, type Table } from './tables';

const PAGE = { width: 595, height: 842 };
const MARGIN = 40;
const SIZE = 9;
const LINE = 18;
const GAP = 8;

/** Draws text with a font, whose part for these letters goes into the file. */
class Pen {
  readonly font = new TrueTypePart();

  widthOf = (text: string, size = SIZE) => this.font.widthOf(text) * size;

  cut(text: string, width: number) {
    const known = this.font.known(text);
    if (this.widthOf(known) <= width) return known;
    const letters = [...known];
    while (letters.length && this.widthOf(`${letters.join('')}…`) > width) letters.pop();
    return `${letters.join('')}…`;
  }

  show(text: string, x: number, y: number, size = SIZE) {
    const codes = this.font.write(text).map(toHex).join('');
    return `BT /F ${size} Tf ${x.toFixed(1)} ${y} Td <${codes}> Tj ET`;
  }
}

const toHex = (code: number) => code.toString(16).padStart(4, '0');

/** Each column gets room by its longest text, as far as the page has it. */
function columnWidths(cells: string[][], pen: Pen) {
  const room = PAGE.width - 2 * MARGIN;
  const wanted = cells[0].map((_, column) =>
    Math.max(...cells.map((line) => Math.min(pen.widthOf(line[column]), room / 2))),
  );
  const all = wanted.reduce((sum, width) => sum + width + GAP, 0);
  return wanted.map((width) => ((width + GAP) * room) / all);
}

function drawPages(table: Table, pen: Pen) {
  const head = table.columns.map(({ title }) => title);
  const content = cellsOf(table);
  const cells = [head, ...content.map((line) => line.map(String))];
  const widths = columnWidths(cells, pen);
  const isNumber = head.map((_, column) =>
    content.every((line) => typeof line[column] === 'number' || line[column] === ''),
  );
  const drawLine = (line: string[], y: number) => {
    let x = MARGIN;
    return line.map((text, column) => {
      const shown = pen.cut(text, widths[column] - GAP);
      const indent = isNumber[column] ? widths[column] - GAP - pen.widthOf(shown) : 0;
      x += widths[column];
      return pen.show(shown, x - widths[column] + indent, y);
    });
  };
  const top = PAGE.height - MARGIN - 20;
  const perPage = Math.floor((top - MARGIN - 2 * LINE) / LINE);
  const count = Math.max(1, Math.ceil(content.length / perPage));
  return Array.from({ length: count }, (_, page) => {
    const lines = cells.slice(1 + page * perPage, 1 + (page + 1) * perPage);
    const rule = top - LINE - 6;
    return [
      pen.show(table.title, MARGIN, top, 14),
      ...drawLine(head, top - LINE - 2),
      `0.5 w ${MARGIN} ${rule} m ${PAGE.width - MARGIN} ${rule} l S`,
      ...lines.flatMap((line, index) => drawLine(line, rule - LINE * (index + 1) + 4)),
      pen.show(`${page + 1} / ${count}`, PAGE.width / 2 - 10, MARGIN / 2),
    ].join('\n');
  });
}

/** So that the text can be searched and copied. */
function letterTable({ letters }: TrueTypePart) {
  const entries = [...letters].map(([code, letter]) => {
    const text = Buffer.from(letter, 'utf16le').swap16().toString('hex');
    return `<${toHex(code)}> <${text}>`;
  });
  // A block has at most a hundred.
  const blocks = Array.from({ length: Math.ceil(entries.length / 100) }, (_, index) => {
    const block = entries.slice(100 * index, 100 * index + 100);
    return `${block.length} beginbfchar\n${block.join('\n')}\nendbfchar`;
  });
  return `/CIDInit /ProcSet findresource begin 12 dict begin begincmap
/CMapType 2 def /CMapName /Letters def
1 begincodespacerange <0000> <ffff> endcodespacerange
${blocks.join('\n')}
endcmap CMapName currentdict /CMap defineresource pop end end`;
}

function stream(content: string | Buffer, keys = '') {
  const packed = deflateSync(content);
  const head = `<< /Length ${packed.length} /Filter /FlateDecode ${keys}>>\nstream\n`;
  return Buffer.concat([Buffer.from(head), packed, Buffer.from('\nendstream')]);
}

/** A table on paper, with the letters that it shows. */
export function toPdf(table: Table) {
  const pen = new Pen();
  const pages = drawPages(table, pen);
  const pageIds = pages.map((_, index) => 8 + 2 * index);
  const file = pen.font.toFile();
  const objects: (string | Buffer)[] = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pageIds.map((id) => `${id} 0 R`).join(' ')}]
/MediaBox [0 0 ${PAGE.width} ${PAGE.height}] /Resources << /Font << /F 3 0 R >> >> >>`,
    `<< /Type /Font /Subtype /Type0 /BaseFont /AAAAAA+NotoSansSC /Encoding /Identity-H
/DescendantFonts [4 0 R] /ToUnicode 7 0 R >>`,
    `<< /Type /Font /Subtype /CIDFontType2 /BaseFont /AAAAAA+NotoSansSC /CIDToGIDMap /Identity
/W [0 [${pen.font.widths.join(' ')}]]
/CIDSystemInfo << /Registry (Adobe) /Ordering (Identity) /Supplement 0 >> /FontDescriptor 5 0 R >>`,
    `<< /Type /FontDescriptor /FontName /AAAAAA+NotoSansSC /Flags 4 /FontBBox [0 -288 1000 1160]
/ItalicAngle 0 /Ascent 1160 /Descent -288 /CapHeight 733 /StemV 80 /FontFile2 6 0 R >>`,
    stream(file, `/Length1 ${file.length} `),
    stream(letterTable(pen.font)),
    ...pages.flatMap((content, index) => [
      `<< /Type /Page /Parent 2 0 R /Contents ${pageIds[index] + 1} 0 R >>`,
      stream(content),
    ]),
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
