import type { ServerResponse } from 'node:http';

/** Gateways and phones end a connection on which nothing comes. */
const HEARTBEAT_MS = 25_000;

interface Options {
  onBeat?(): void;
  onClose(): void;
}

/** Keeps a connection open for what the server tells of its own accord. */
export function openEventStream(stream: ServerResponse, { onBeat, onClose }: Options) {
  stream.writeHead(200, {
    'Content-Type': 'text/event-stream',
    'Cache-Control': 'no-cache',
    'Cross-Origin-Resource-Policy': 'cross-origin',
    'Access-Control-Allow-Origin': '*',
  });
  stream.write(': open\n\n');
  const heartbeat = setInterval(() => {
    stream.write(':\n\n');
    onBeat?.();
  }, HEARTBEAT_MS).unref();
  stream.on('close', () => {
    clearInterval(heartbeat);
    onClose();
  });
}

export const sendEvent = (stream: ServerResponse, text: string, name?: string) =>
  stream.write(`${name ? `event: ${name}\n` : ''}data: ${text}\n\n`);
