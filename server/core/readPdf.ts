import { inflateSync } from 'node:zlib';

/** For tests: the texts of a paper by `toPdf` as a reader copies them, and the font that it brings. */
export function readPdf(pdf: Uint8Array = new Uint8Array()) {
  const [font = '', letters = '', ...pages] = Buffer.from(pdf)
    .toString('latin1')
    .split('stream\n')
    .filter((part) => part.endsWith('end'))
    .map((part) => inflateSync(Buffer.from(part.slice(0, -4), 'latin1')).toString('latin1'));
  const entries = [...letters.matchAll(/^<(\w{4})> <(\w+)>$/gm)].map(([, code, text]) => [
    code,
    Buffer.from(text, 'hex').swap16().toString('utf16le'),
  ]);
  const table = Object.fromEntries(entries);
  const texts = [...pages.join('\n').matchAll(/<(\w*)> Tj/g)].map(([, codes]) =>
    (codes.match(/.{4}/g) ?? []).map((code) => table[code]).join(''),
  );
  return { texts, font };
}
