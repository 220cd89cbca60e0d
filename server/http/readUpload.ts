import type { IncomingMessage } from 'node:http';
import { readBody } from './readRequest';

/**
 * The fields of an upload, and its file. Read like any other form a film would keep the tills waiting: that is done
 * with what stands around it.
 */
export async function readUpload(request: IncomingMessage) {
  const body = await readBody(request);
  const contentType = String(request.headers['content-type']);
  const [, boundary = ''] = /boundary="?([^";]+)/.exec(contentType) ?? [];
  const begin = body.indexOf('\r\n\r\n', body.indexOf('name="file"')) + 4;
  const end = Math.max(begin, body.indexOf(`\r\n--${boundary}`, begin));
  const around = Buffer.concat([body.subarray(0, begin), body.subarray(end)]);
  const headers = { 'Content-Type': contentType };
  const form = await new Response(around, { headers }).formData();
  return { form, content: new Uint8Array(body.subarray(begin, end)) };
}
