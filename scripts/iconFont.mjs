// Builds the icon font from the pictures in src/resource/icons/svg.
//
//   node scripts/iconFont.mjs                    after a picture was changed
//   node scripts/iconFont.mjs ic_scan scan-line  adds Lucide's "scan-line" as the glyph "ic_scan"
import { copyFileSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import svgtofont from 'svgtofont';

const folder = fileURLToPath(new URL('../src/resource/icons/', import.meta.url));
const pictures = join(folder, 'svg');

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

async function build() {
  const dist = mkdtempSync(join(tmpdir(), 'icons-'));
  await svgtofont({
    src: pictures,
    dist,
    fontName: 'iconfont',
    css: false,
    log: false,
    generateInfoData: true,
    svgicons2svgfont: { fontHeight: 1000, normalize: true },
    svg2ttf: { ts: 0 },
  });
  const glyphs = JSON.parse(readFileSync(join(dist, 'info.json'), 'utf8'));
  const codePoints = Object.entries(glyphs).map(([name, { encodedCode }]) => [
    name,
    Number.parseInt(encodedCode.slice(1), 16),
  ]);
  writeFileSync(
    join(folder, 'glyphMap.json'),
    `${JSON.stringify(Object.fromEntries(codePoints), null, 2)}\n`,
  );
  copyFileSync(join(dist, 'iconfont.ttf'), join(folder, 'iconfont.ttf'));
  rmSync(dist, { recursive: true });
  console.log(`${codePoints.length} glyphs`);
}

const [glyph, lucideName] = process.argv.slice(2);
if (glyph) addFromLucide(glyph, lucideName);
await build();
