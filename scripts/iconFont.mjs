// Builds the icon font from the pictures in src/resource/icons/svg.
//
//   node scripts/iconFont.mjs                    after a picture was changed
//   node scripts/iconFont.mjs ic_scan scan-line  adds Lucide's "scan-line" as the glyph "ic_scan"
import { createReadStream, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { basename, join } from 'node:path';
import { text } from 'node:stream/consumers';
import { fileURLToPath } from 'node:url';
import svg2ttf from 'svg2ttf';
import { SVGIcons2SVGFontStream } from 'svgicons2svgfont';

const folder = fileURLToPath(new URL('../src/resource/icons/', import.meta.url));
const pictures = join(folder, 'svg');
/** Where the pictures begin in the part of Unicode that has no letters. */
const FIRST = 0xea01;

// Lucide's pictures are lines, which a font can't hold. Its own font has their outlines.
function addFromLucide(glyph, lucideName) {
  const font = createRequire(import.meta.url).resolve('lucide-static/font/lucide.svg');
  const outline = readFileSync(font, 'utf8').match(
    new RegExp(`glyph-name="${lucideName}"[^>]*? d="([^"]+)"`),
  );
  if (!outline) throw new Error(`Lucide has no icon "${lucideName}"`);
  const d = outline[1].replace(/\d+\.\d+/g, (number) => Math.round(number));
  // Fonts count upwards, pictures downwards.
  const path = `<path transform="matrix(1 0 0 -1 0 1000)" d="${d}"/>`;
  writeFileSync(
    join(pictures, `${glyph}.svg`),
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1000 1000">${path}</svg>\n`,
  );
}

/** One SVG with all pictures as glyphs, each of which has a code point of its own. */
async function svgFont(codePoints) {
  const font = new SVGIcons2SVGFontStream({
    fontName: 'iconfont',
    fontHeight: 1000,
    normalize: true,
    log: () => undefined,
  });
  for (const [name, codePoint] of Object.entries(codePoints)) {
    const glyph = createReadStream(join(pictures, `${name}.svg`));
    glyph.metadata = { name, unicode: [String.fromCodePoint(codePoint)] };
    font.write(glyph);
  }
  font.end();
  return text(font);
}

async function build() {
  const names = readdirSync(pictures)
    .sort()
    .map((file) => basename(file, '.svg'));
  const codePoints = Object.fromEntries(names.map((name, i) => [name, FIRST + i]));
  const font = svg2ttf(await svgFont(codePoints), { ts: 0 });
  writeFileSync(join(folder, 'iconfont.ttf'), font.buffer);
  writeFileSync(join(folder, 'glyphMap.json'), `${JSON.stringify(codePoints, null, 2)}\n`);
  console.log(`${names.length} glyphs`);
}

const [glyph, lucideName] = process.argv.slice(2);
if (glyph) addFromLucide(glyph, lucideName);
await build();
