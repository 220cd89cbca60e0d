import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { parentPort, workerData } from 'node:worker_threads';
import jpeg from 'jpeg-js';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';

/** How much of the photo's width and height counts for its colour: what the camera was held at. */
const MIDDLE = 0.25;

function colorOf(photo) {
  const { width, height, data } = jpeg.decode(photo, { useTArray: true });
  const from = (size) => Math.floor((size * (1 - MIDDLE)) / 2);
  const sums = [0, 0, 0];
  let count = 0;
  for (let y = from(height); y < height - from(height); y += 1) {
    for (let x = from(width); x < width - from(width); x += 1) {
      const place = (y * width + x) * 4;
      for (let channel = 0; channel < 3; channel += 1) sums[channel] += data[place + channel];
      count += 1;
    }
  }
  return sums.map((sum) => sum / count);
}

async function codesOn(photo) {
  const file = createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm');
  prepareZXingModule({ overrides: { wasmBinary: readFileSync(file).buffer } });
  const codes = await readBarcodes(photo);
  return codes.map(({ text }) => text);
}

const READERS = { color: colorOf, codes: codesOn };

const { what, content } = workerData;
parentPort.postMessage(await READERS[what](content));
