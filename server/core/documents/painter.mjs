/*
 * Draws each SVG posted to this worker and posts its PNG back; text needs outlines, since system
 * fonts stay unloaded.
 */
import { parentPort } from 'node:worker_threads';
import { Resvg } from '@resvg/resvg-js';

parentPort.on('message', (svg) => {
  const image = new Resvg(svg, { font: { loadSystemFonts: false } }).render();
  parentPort.postMessage(image.asPng());
});
