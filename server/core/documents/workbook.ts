import { crc32, deflateRawSync } from 'node:zlib';
import { cellsOf, type Table } from '../records/tables';
import { escaped } from './html';

const HEAD = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const OFFICE = 'http://schemas.openxmlformats.org';
const MAIN = `${OFFICE}/spreadsheetml/2006/main`;
const RELATION = `${OFFICE}/officeDocument/2006/relationships`;
const CONTENT = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

/** What a workbook has beside its only sheet. */
const FRAME = {
  '[Content_Types].xml': `<Types xmlns="${OFFICE}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/xl/workbook.xml" ContentType="${CONTENT}.sheet.main+xml"/><Override PartName="/xl/worksheets/sheet1.xml" ContentType="${CONTENT}.worksheet+xml"/></Types>`,
  '_rels/.rels': `<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="r1" Type="${RELATION}/officeDocument" Target="xl/workbook.xml"/></Relationships>`,
  'xl/workbook.xml': `<workbook xmlns="${MAIN}" xmlns:r="${RELATION}"><sheets><sheet name="1" sheetId="1" r:id="r1"/></sheets></workbook>`,
  'xl/_rels/workbook.xml.rels': `<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="r1" Type="${RELATION}/worksheet" Target="worksheets/sheet1.xml"/></Relationships>`,
};

export const WORKBOOK = `${CONTENT}.sheet`;

/** Signs that a sheet can't have. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the ones
const UNREADABLE = /[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/g;

const cellOf = (content: string | number) =>
  typeof content === 'number'
    ? `<c><v>${content}</v></c>`
    : `<c t="inlineStr"><is><t xml:space="preserve">${escaped(content.replace(UNREADABLE, ''))}</t></is></c>`;

const rowOf = (cells: (string | number)[]) => `<row>${cells.map(cellOf).join('')}</row>`;

/** One file of an archive, as it stands there and in the list at its end. */
function packed(name: string, text: string, place: number) {
  const content = Buffer.from(HEAD + text);
  const body = deflateRawSync(content);
  const title = Buffer.from(name);
  const about = Buffer.alloc(26);
  about.writeUInt16LE(20, 0);
  about.writeUInt16LE(8, 4);
  // The first day that archives know.
  about.writeUInt16LE(33, 8);
  about.writeUInt32LE(crc32(content), 10);
  about.writeUInt32LE(body.length, 14);
  about.writeUInt32LE(content.length, 18);
  about.writeUInt16LE(title.length, 22);
  const end = Buffer.alloc(14);
  end.writeUInt32LE(place, 10);
  return {
    file: Buffer.concat([Buffer.from('PK\x03\x04'), about, title, body]),
    entry: Buffer.concat([Buffer.from('PK\x01\x02\x14\0'), about, end, title]),
  };
}

/** A list for spreadsheets: numbers are some wherever its reader lives, and texts are never worked out. */
export function toWorkbook(table: Table) {
  const lines = [table.columns.map(({ title }) => title), ...cellsOf(table)];
  const sheet = `<worksheet xmlns="${MAIN}"><sheetData>${lines.map(rowOf).join('')}</sheetData></worksheet>`;
  const files: Buffer[] = [];
  const entries: Buffer[] = [];
  let size = 0;
  for (const [name, text] of Object.entries({ ...FRAME, 'xl/worksheets/sheet1.xml': sheet })) {
    const { file, entry } = packed(name, text, size);
    files.push(file);
    entries.push(entry);
    size += file.length;
  }
  const list = Buffer.concat(entries);
  const end = Buffer.alloc(22);
  end.write('PK\x05\x06', 'latin1');
  end.writeUInt16LE(entries.length, 8);
  end.writeUInt16LE(entries.length, 10);
  end.writeUInt32LE(list.length, 12);
  end.writeUInt32LE(size, 16);
  return Buffer.concat([...files, list, end]);
}
