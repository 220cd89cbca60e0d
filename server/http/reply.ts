import type { ServerResponse } from 'node:http';
import { gzip } from 'node:zlib';

export const OPEN_TO_ALL = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Headers': '*',
  'Cross-Origin-Resource-Policy': 'cross-origin',
};

const LARGE_CHARACTERS = 10_000;

export function sendJson(response: ServerResponse, content: object) {
  const headers = { ...OPEN_TO_ALL, 'Content-Type': 'application/json; charset=utf-8' };
  const text = JSON.stringify(content);
  const isPacked =
    text.length > LARGE_CHARACTERS &&
    String(response.req.headers['accept-encoding']).includes('gzip');
  if (!isPacked) {
    response.writeHead(200, headers).end(text);
    return;
  }
  // The quickest level leaves a tenth of a page of goods; better ones take longer than they save.
  gzip(text, { level: 1 }, (_error, packed) => {
    response.writeHead(200, { ...headers, 'Content-Encoding': 'gzip' }).end(packed);
  });
}
