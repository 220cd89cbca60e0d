import { inflateRawSync } from 'node:zlib';

const SHEET = 'xl/worksheets/sheet1.xml';

/** The rows of a list's workbook; its texts stand in quotes, as they can look like numbers. */
export function readWorkbook(content: Uint8Array = new Uint8Array()) {
  const archive = Buffer.from(content);
  const sheet = archive.subarray(archive.indexOf(SHEET) + SHEET.length);
  return Array.from(
    inflateRawSync(sheet)
      .toString()
      .matchAll(/<row>(.*?)<\/row>/g),
    ([, row]) =>
      Array.from(row.matchAll(/<c(.*?)><(?:is><t.*?|v)>(.*?)</g), ([, kind, cell]) =>
        kind ? `"${cell}"` : cell,
      ),
  );
}
