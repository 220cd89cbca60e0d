/*
 * Answers requests for the files of the exported application. An address is looked up inside the
 * given folder, and one that names a page falls back to index.html. The content is packed if both
 * the file and the browser allow it, then goes out in parts behind headers that settle caching and
 * isolation.
 */
import { statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize, sep } from 'node:path';
import { fileContent } from './fileContent';
import { sendParts } from './sendParts';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.ttf': 'font/ttf',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
};

/**
 * PNG, JPEG, WebP and MP3 are compressed formats already, so packing them again would gain next to
 * nothing.
 */
const COMPRESSED = new Set(['.html', '.js', '.css', '.json', '.map', '.svg', '.wasm', '.ttf']);
const SMALL_BYTES = 1024;

function fileIn(folder: string, urlPath: string) {
  const file = join(folder, normalize(urlPath));
  // The separator at the end matters: without it, a neighbour such as "app2" would pass as lying
  // inside "app".
  if (!file.startsWith(normalize(folder + sep))) return;
  const stat = statSync(file, { throwIfNoEntry: false });
  return stat?.isFile() ? { file, changed: stat.mtimeMs, size: stat.size } : undefined;
}

/** Sends a file of the exported application; a path without one is a page of the application. */
export async function sendStatic(
  folder: string,
  urlPath: string,
  request: IncomingMessage,
  response: ServerResponse,
) {
  // "/" and "/orders/5" have no extension and get index.html when no such file exists; a missing
  // "/logo.png" gets a 404.
  const isPage = !extname(urlPath);
  const found = fileIn(folder, urlPath) ?? (isPage ? fileIn(folder, '/index.html') : undefined);
  if (!found) {
    response.writeHead(404).end();
    return;
  }
  const { file, changed, size } = found;
  const extension = extname(file);
  const accepted = String(request.headers['accept-encoding'] ?? '');
  const isWorthIt = COMPRESSED.has(extension) && size > SMALL_BYTES;
  // Brotli is tried first and wins when both are accepted. A script of 1024 bytes goes out
  // unpacked, one of 1025 can be packed.
  const packing = (['br', 'gzip'] as const).find((name) => isWorthIt && accepted.includes(name));
  const content = await fileContent(file, changed, packing);
  response.writeHead(200, {
    'Content-Type': TYPES[extension] ?? 'application/octet-stream',
    'Content-Length': content.length,
    // Other files carry a fingerprint in their names.
    'Cache-Control': extension === '.html' ? 'no-cache' : 'public, max-age=31536000, immutable',
    Vary: 'Accept-Encoding',
    ...(packing && { 'Content-Encoding': packing }),
    'Content-Security-Policy': "frame-ancestors 'self'",
    // The browser's database needs a page that is isolated from others.
    'Cross-Origin-Opener-Policy': 'same-origin',
    'Cross-Origin-Embedder-Policy': 'require-corp',
    'Cross-Origin-Resource-Policy': 'cross-origin',
  });
  // HEAD gets the same headers, with the length of the packed content, but no body.
  if (request.method === 'HEAD') response.end();
  else await sendParts(response, [content]);
}
