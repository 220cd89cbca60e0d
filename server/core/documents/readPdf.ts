import { inflateSync } from 'node:zlib';

/** For tests: the texts of a paper by `toPdf` as a reader copies them, one for each font on a line. */
export function readPdf(pdf: Uint8Array = new Uint8Array()) {
  const file = Buffer.from(pdf).toString('latin1');
  const objects = new Map(
    [...file.matchAll(/(\d+) 0 obj\n([\s\S]*?)\nendobj/g)].map(([, id, object]) => [id, object]),
  );
  const named = (object: string, name: string) =>
    objects.get(object.match(new RegExp(`/${name} (\\d+) 0 R`))?.[1] ?? '') ?? '';
  const streamOf = (object: string) => {
    const [, packed] = object.match(/stream\n([\s\S]*)\nendstream/) ?? [];
    return packed ? inflateSync(Buffer.from(packed, 'latin1')).toString('latin1') : '';
  };
  const lettersOf = (font: string) => {
    const [, codes = ''] = streamOf(named(font, 'ToUnicode')).match(/\[(.*)\]/) ?? [];
    return [...codes.matchAll(/<([\da-f ]*)>/g)].map(([, code]) =>
      Buffer.from(code.replaceAll(' ', ''), 'hex').swap16().toString('utf16le'),
    );
  };
  const pages = [...objects.values()].filter((object) => object.includes('/Type /Page\n'));
  const texts = pages.flatMap((page) => {
    const resources = named(page, 'Resources');
    const written = streamOf(named(page, 'Contents')).match(/BT\n[\s\S]*?ET/g) ?? [];
    return written.map((text) => {
      const [font] = text.match(/F\d+/) ?? [''];
      const letters = lettersOf(named(resources, font));
      const codes = text.match(/<\w*>/g)?.join('').match(/\w{4}/g) ?? [];
      return codes.map((code) => letters[Number.parseInt(code, 16)]).join('');
    });
  });
  return { texts };
}
