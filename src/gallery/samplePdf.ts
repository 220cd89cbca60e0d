/**
 * Builds a one-page PDF as a string, without a library. Text is written as UTF-16 hex, four digits
 * per unit ("A" becomes 0041), so the whole file stays ASCII, and string lengths can serve as the
 * byte lengths and offsets that the format demands.
 */
const utf16 = (text: string) =>
  [...text].map((letter) => letter.charCodeAt(0).toString(16).padStart(4, '0')).join('');

/** A page with Chinese text. The font isn't part of it: every reader of papers has this one. */
export function samplePdf(lines: string[]): string {
  // Each line is drawn and then moves the position down by 28, so from 760 the third line stands
  // at 704.
  const drawn = lines.map((line) => `<${utf16(line)}> Tj 0 -28 Td`).join(' ');
  const content = `BT /F1 18 Tf 60 760 Td ${drawn} ET`;
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${content.length}>>stream\n${content}\nendstream`,
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UTF16-H/DescendantFonts[6 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 4>>/DW 1000/W[1 95 500]/FontDescriptor 7 0 R>>',
    '<</Type/FontDescriptor/FontName/STSong-Light/Flags 4/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>',
  ];
  let pdf = '%PDF-1.4\n';
  // The offset must be taken before the object is appended. The first object starts after the
  // 9-character header, giving 0000000009. Each entry has to be exactly 20 bytes long, which is
  // why a space stands before the line break.
  const places = objects.map((object, index) => {
    const place = pdf.length;
    pdf += `${index + 1} 0 obj${object}endobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`;
  // `pdf.length` is where the table begins, as `pdf` itself doesn't contain it. The size is 8:
  // seven objects and the free entry 0.
  return `${pdf}${table}trailer<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${pdf.length}\n%%EOF`;
}
