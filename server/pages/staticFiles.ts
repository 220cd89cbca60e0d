import { readFileSync, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize, sep } from 'node:path';
import { brotliCompressSync, constants, gzipSync } from 'node:zlib';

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

const COMPRESSED = new Set(['.html', '.js', '.css', '.json', '.map', '.svg', '.wasm', '.ttf']);
const SMALL_BYTES = 1024;

const packed = new Map<string, Buffer>();

function pack(content: Buffer, encoding: string) {
  if (encoding === 'gzip') return gzipSync(content);
  // The best quality takes seconds for a large bundle and saves little more.
  return brotliCompressSync(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } });
}

function fileIn(folder: string, urlPath: string) {
  const file = join(folder, normalize(urlPath));
  if (!file.startsWith(normalize(folder + sep))) return;
  const stat = statSync(file, { throwIfNoEntry: false });
  return stat?.isFile() ? { file, changed: stat.mtimeMs } : undefined;
}

/** Sends a file of the exported application; a path without one is a page of the application. */
export function sendStatic(
  folder: string,
  urlPath: string,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const isPage = !extname(urlPath);
  const found = fileIn(folder, urlPath) ?? (isPage ? fileIn(folder, '/index.html') : undefined);
  if (!found) {
    response.writeHead(404).end();
    return;
  }
  const { file, changed } = found;
  const extension = extname(file);
  const accepted = String(request.headers['accept-encoding'] ?? '');
  const encoding = ['br', 'gzip'].find((name) => accepted.includes(name));
  let content: Buffer = readFileSync(file);
  const isPacked = encoding && COMPRESSED.has(extension) && content.length > SMALL_BYTES;
  if (isPacked) {
    const key = [file, changed, encoding].join();
    if (!packed.has(key)) packed.set(key, pack(content, encoding));
    content = packed.get(key) as Buffer;
  }
  response.writeHead(200, {
    'Content-Type': TYPES[extension] ?? 'application/octet-stream',
    'Content-Length': content.length,
    // Other files carry a fingerprint in their names.
    'Cache-Control': extension === '.html' ? 'no-cache' : 'public, max-age=31536000, immutable',
    Vary: 'Accept-Encoding',
    ...(isPacked && { 'Content-Encoding': encoding }),
    'Content-Security-Policy': "frame-ancestors 'self'",
    // The browser's database needs a page that is isolated from others.
    'Cross-Origin-Opener-Policy': 'same-origin',
    'Cross-Origin-Embedder-Policy': 'require-corp',
    'Cross-Origin-Resource-Policy': 'cross-origin',
  });
  response.end(request.method === 'HEAD' ? undefined : content);
}
