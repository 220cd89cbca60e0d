import type { IncomingMessage, ServerResponse } from 'node:http';
import { findFile } from '../core/documents/files';
import { isToBePainted, shownPicture, takePicture } from '../core/documents/pictures';
import { refuse, refuseSession } from '../core/people/session';
import { findSession } from '../core/people/sessions';
import { sendParts } from '../pages/sendParts';
import { readTicketPicture } from '../purchase/ticketPictures';
import { readBody } from './readRequest';
import { OPEN_TO_ALL, sendJson } from './reply';
import { strangersTurn } from './strangersTurn';

export async function receivePicture(request: IncomingMessage, response: ServerResponse) {
  const body = await readBody(request);
  const headers = { 'Content-Type': String(request.headers['content-type']) };
  const form = await new Response(body, { headers }).formData();
  const [file, sessionId] = ['file', 'sessionId'].flatMap((name): unknown[] => form.getAll(name));
  if (!findSession(sessionId, '')) refuseSession();
  if (!(file instanceof Blob)) return refuse('没有收到文件');
  if (!/^(image|video)\//.test(file.type)) return refuse('只能上传图片和视频');
  const content = new Uint8Array(await file.arrayBuffer());
  const id = await takePicture(file.type, content);
  if (file.type.startsWith('image/')) await readTicketPicture(id, content);
  sendJson(response, { code: 0, msg: '', data: { val: id } });
}

export async function sendPicture(response: ServerResponse, path: string) {
  const [id] = decodeURIComponent(path.split('/doc/stream/')[1]).split('!');
  if (isToBePainted(id)) await strangersTurn(response);
  const picture = await shownPicture(id);
  if (!picture) return response.writeHead(404, OPEN_TO_ALL).end();
  // A stored file can hold anything: no browser may run it as a page of this address.
  const headers = {
    ...OPEN_TO_ALL,
    'Content-Type': /^(image|video)\//.test(picture.type)
      ? picture.type
      : 'application/octet-stream',
    'Content-Length': picture.content.length,
    'Content-Security-Policy': "default-src 'none'; media-src 'self'; style-src 'unsafe-inline'",
    'Cross-Origin-Embedder-Policy': 'require-corp',
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'public, max-age=31536000, immutable',
  };
  response.writeHead(200, headers);
  await sendParts(response, picture.content);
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
