import { existsSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { fileContent } from './fileContent';
import { sendParts } from './sendParts';

/** A film of the help centre, or the picture that stands there until it runs. */
const FILE = /^\/web\/helpCenter\/(\w+)\.(mp4|jpg)$/;
const TYPES = { mp4: 'video/mp4', jpg: 'image/jpeg' } as const;

export function helpFilm(path: string) {
  const [, name, ending] = FILE.exec(path) ?? [];
  const file = join(__dirname, `${name}.${ending}`);
  return name && existsSync(file) ? { file, type: TYPES[ending as keyof typeof TYPES] } : undefined;
}

/** Players on phones ask for it in parts. */
export async function sendFilm(
  { file, type }: NonNullable<ReturnType<typeof helpFilm>>,
  request: IncomingMessage,
  response: ServerResponse,
  headers: object,
) {
  const content = await fileContent(file);
  const last = content.length - 1;
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '') ?? [];
  const start = Number(from ?? 0);
  const end = Math.min(to ? Number(to) : last, last);
  const isPart = from !== undefined && start <= end;
  const part = isPart ? content.subarray(start, end + 1) : content;
  response.writeHead(isPart ? 206 : 200, {
    ...headers,
    'Content-Type': type,
    'Content-Length': part.length,
    'Accept-Ranges': 'bytes',
    ...(isPart && { 'Content-Range': `bytes ${start}-${end}/${content.length}` }),
  });
  await sendParts(response, [part]);
}
