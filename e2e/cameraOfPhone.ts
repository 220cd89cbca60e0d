import { readFileSync } from 'node:fs';
import type { Locator, Page } from '@playwright/test';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import { expect } from './shop';

/** Reads the code in a picture as a phone does. */
export async function codeIn(picture: Buffer) {
  const wasmBinary = readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm');
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(wasmBinary).buffer } });
  const [code] = await readBarcodes(picture);
  return code.text;
}

/** The same for what the screen shows. */
export async function codeOn(screen: Page | Locator) {
  let text = '';
  await expect(async () => {
    text = await codeIn(await screen.screenshot());
  }).toPass();
  return text;
}
