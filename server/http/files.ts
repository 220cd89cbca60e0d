import type { IncomingMessage, ServerResponse } from 'node:http';
import { findFile } from '../core/documents/files';
import { findFilm, takeFilm } from '../core/documents/films';
import { isToBePainted, shownPicture, takePicture } from '../core/documents/pictures';
import { noteUpload } from '../core/documents/uploadShare';
import { refuse, refuseSession } from '../core/people/session';
import { findSession } from '../core/people/sessions';
import { sendParts } from '../pages/sendParts';
import { readTicketPicture } from '../purchase/ticketPictures';
import { readUpload } from './readUpload';
import { OPEN_TO_ALL, sendJson } from './reply';
import { strangersTurn } from './strangersTurn';

export async function receivePicture(request: IncomingMessage, response: ServerResponse) {
  const { form, content } = await readUpload(request);
  const [file, sessionId] = ['file', 'sessionId'].flatMap((name): unknown[] => form.getAll(name));
  const session = findSession(sessionId, '') ?? refuseSession();
  if (!(file instanceof Blob)) return refuse('没有收到文件');
  if (!/^(image|video)\//.test(file.type)) return refuse('只能上传图片和视频');
  noteUpload(content.length, session);
  const isFilm = file.type.startsWith('video/');
  const id = await (isFilm ? takeFilm : takePicture)(file.type, content);
  if (!isFilm) await readTicketPicture(id, content);
  sendJson(response, { code: 0, msg: '', data: { val: id } });
}

async function shown(id: string) {
  const film = findFilm(id);
  if (film) return film;
  const { type, content } = (await shownPicture(id)) ?? {};
  return content && { type: String(type), size: content.length, pieces: [content] };
}

export async function sendPicture(response: ServerResponse, path: string) {
  const [id] = decodeURIComponent(path.split('/doc/stream/')[1]).split('!');
  if (isToBePainted(id)) await strangersTurn(response);
  const picture = await shown(id);
  if (!picture) return response.writeHead(404, OPEN_TO_ALL).end();
  // A stored file can hold anything: no browser may run it as a page of this address.
  const headers = {
    ...OPEN_TO_ALL,
    'Content-Type': /^(image|video)\//.test(picture.type)
      ? picture.type
      : 'application/octet-stream',
    'Content-Length': picture.size,
    'Content-Security-Policy': "default-src 'none'; media-src 'self'; style-src 'unsafe-inline'",
    'Cross-Origin-Embedder-Policy': 'require-corp',
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'public, max-age=31536000, immutable',
  };
  response.writeHead(200, headers);
  await sendParts(response, picture.pieces);
}

export function sendFile(response: ServerResponse, path: string) {
  const file = findFile(path);
  if (!file) return response.writeHead(404, OPEN_TO_ALL).end();
  const headers = {
    ...OPEN_TO_ALL,
    'Content-Type': file.type,
    'Content-Disposition': file.type === 'application/pdf' ? 'inline' : 'attachment',
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'private, no-store',
  };
  response.writeHead(200, headers).end(file.content);
}
