import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';

interface Font {
  tables: Map<string, Buffer>;
  /** The glyph of each letter. */
  glyphs: Map<number, number>;
  unitsPerEm: number;
}

/** In the outline of a glyph that is put together from others: what is said of each of them. */
const ARGS_ARE_WORDS = 1;
const HAS_SCALE = 8;
const MORE_PARTS = 32;
const HAS_TWO_SCALES = 64;
const HAS_MATRIX = 128;

function readTables(file: Buffer) {
  const places = Array.from({ length: file.readUInt16BE(4) }, (_, index) => 12 + 16 * index);
  return new Map(
    places.map((place) => {
      const start = file.readUInt32BE(place + 8);
      const name = file.toString('latin1', place, place + 4);
      return [name, file.subarray(start, start + file.readUInt32BE(place + 12))];
    }),
  );
}

/** Reads the table that covers all letters, runs of which follow each other in the font too. */
function readGlyphs(cmap: Buffer) {
  const glyphs = new Map<number, number>();
  const starts = Array.from({ length: cmap.readUInt16BE(2) }, (_, n) =>
    cmap.readUInt32BE(8 + 8 * n),
  );
  const runs = starts.find((start) => cmap.readUInt16BE(start) === 12);
  if (runs === undefined) throw new Error('The font has no table of runs');
  for (let n = 0; n < cmap.readUInt32BE(runs + 12); n += 1) {
    const place = runs + 16 + 12 * n;
    const first = cmap.readUInt32BE(place);
    const glyph = cmap.readUInt32BE(place + 8);
    for (let code = first; code <= cmap.readUInt32BE(place + 4); code += 1) {
      glyphs.set(code, glyph + code - first);
    }
  }
  return glyphs;
}

let known: Font | undefined;

function load(): Font {
  const tables = readTables(gunzipSync(readFileSync(join(__dirname, 'NotoSansSC.ttf.gz'))));
  const table = (name: string) => tables.get(name) as Buffer;
  const unitsPerEm = table('head').readUInt16BE(18);
  known = { tables, glyphs: readGlyphs(table('cmap')), unitsPerEm };
  return known;
}

/** As much of the font as a file needs: the letters that it shows get numbers in their order. */
export class TrueTypePart {
  private readonly font = known ?? load();
  /** By glyphs of the whole font; the first one stands for what is missing. */
  private readonly numbers = new Map<number, number>([[0, 0]]);
  /** The numbers with their letters. */
  readonly letters = new Map<number, string>();

  /** The text without letters that the font lacks. */
  known = (text: string) => [...text].filter((letter) => this.glyphOf(letter)).join('');

  /** The numbers of a text's letters, which are in the part from now on. */
  write(text: string): number[] {
    return [...this.known(text)].map((letter) => {
      const number = this.numberOf(this.glyphOf(letter));
      this.letters.set(number, letter);
      return number;
    });
  }

  /** How wide a text is where its letters are 1 high. */
  widthOf(text: string) {
    const widths = [...text].map((letter) => this.advance(this.glyphOf(letter)));
    return widths.reduce((sum, width) => sum + width, 0);
  }

  /** The widths of the letters by their numbers, where the letters are 1000 high. */
  get widths() {
    return [...this.numbers.keys()].map((glyph) => Math.round(1000 * this.advance(glyph)));
  }

  /** A font file with these letters only. */
  toFile() {
    const outlines: Buffer[] = [];
    // Parts of letters join the end of the map while it is gone through.
    for (const glyph of this.numbers.keys()) outlines.push(this.outlineOf(glyph));
    const glyphs = [...this.numbers.keys()];
    const places = Buffer.alloc(4 * (glyphs.length + 1));
    let length = 0;
    for (const [index, outline] of outlines.entries()) {
      length += outline.length;
      places.writeUInt32BE(length, 4 * index + 4);
    }
    const measures = Buffer.alloc(4 * glyphs.length);
    for (const [index, glyph] of glyphs.entries()) {
      measures.writeUInt16BE(this.rawAdvance(glyph), 4 * index);
      measures.writeInt16BE(this.bearing(glyph), 4 * index + 2);
    }
    const head = Buffer.from(this.table('head'));
    head.writeInt16BE(1, 50);
    const hhea = Buffer.from(this.table('hhea'));
    hhea.writeUInt16BE(glyphs.length, 34);
    const maxp = Buffer.from(this.table('maxp'));
    maxp.writeUInt16BE(glyphs.length, 4);
    const glyf = Buffer.concat(outlines);
    return joinTables({ glyf, head, hhea, hmtx: measures, loca: places, maxp });
  }

  private readonly table = (name: string) => this.font.tables.get(name) as Buffer;

  private glyphOf(letter: string) {
    return this.font.glyphs.get(letter.codePointAt(0) as number) ?? 0;
  }

  private numberOf(glyph: number) {
    const known = this.numbers.get(glyph);
    if (known !== undefined) return known;
    this.numbers.set(glyph, this.numbers.size);
    return this.numbers.size - 1;
  }

  /** Of several glyphs with one width only the first one says it. */
  private rawAdvance(glyph: number) {
    const last = this.table('hhea').readUInt16BE(34) - 1;
    return this.table('hmtx').readUInt16BE(4 * Math.min(glyph, last));
  }

  private bearing(glyph: number) {
    const count = this.table('hhea').readUInt16BE(34);
    const place = glyph < count ? 4 * glyph + 2 : 4 * count + 2 * (glyph - count);
    return this.table('hmtx').readInt16BE(place);
  }

  private advance(glyph: number) {
    return this.rawAdvance(glyph) / this.font.unitsPerEm;
  }

  private outlineOf(glyph: number) {
    const places = this.table('loca');
    const isLong = this.table('head').readInt16BE(50) === 1;
    const place = (index: number) =>
      isLong ? places.readUInt32BE(4 * index) : 2 * places.readUInt16BE(2 * index);
    const outline = Buffer.from(this.table('glyf').subarray(place(glyph), place(glyph + 1)));
    const isComposed = outline.length > 0 && outline.readInt16BE(0) < 0;
    return isComposed ? this.renumber(outline) : outline;
  }

  private renumber(outline: Buffer) {
    let place = 10;
    let flags = MORE_PARTS;
    while (flags & MORE_PARTS) {
      flags = outline.readUInt16BE(place);
      outline.writeUInt16BE(this.numberOf(outline.readUInt16BE(place + 2)), place + 2);
      place += flags & ARGS_ARE_WORDS ? 8 : 6;
      if (flags & HAS_SCALE) place += 2;
      if (flags & HAS_TWO_SCALES) place += 4;
      if (flags & HAS_MATRIX) place += 8;
    }
    return outline;
  }
}

function checksum(table: Buffer) {
  let sum = 0;
  for (let place = 0; place < table.length; place += 4) {
    sum = (sum + table.readUInt32BE(place)) >>> 0;
  }
  return sum;
}

const filled = (table: Buffer) => Buffer.concat([table, Buffer.alloc(-table.length & 3)]);

/** The tables, in the order of their names, behind a list of them. */
function joinTables(tables: Record<string, Buffer>) {
  const names = Object.keys(tables);
  const head = Buffer.alloc(12 + 16 * names.length);
  const power = Math.floor(Math.log2(names.length));
  head.writeUInt32BE(0x10000, 0);
  head.writeUInt16BE(names.length, 4);
  head.writeUInt16BE(16 * 2 ** power, 6);
  head.writeUInt16BE(power, 8);
  head.writeUInt16BE(16 * (names.length - 2 ** power), 10);
  const parts = [head];
  let length = head.length;
  for (const [index, name] of names.entries()) {
    const table = filled(tables[name]);
    const place = 12 + 16 * index;
    head.write(name, place, 'latin1');
    head.writeUInt32BE(checksum(table), place + 4);
    head.writeUInt32BE(length, place + 8);
    head.writeUInt32BE(tables[name].length, place + 12);
    parts.push(table);
    length += table.length;
  }
  return Buffer.concat(parts);
}
