import type { WebSocket } from 'ws';
import { hearErrors } from '../core/background/connectionErrors';
import { keepPaper } from '../print/printedPapers';

const LARGEST_BYTES = 1024 * 1024;

/** Pages of other addresses, which a browser lets through, print nothing here. */
const isOwnPage = (origin?: string) =>
  !origin || /^https?:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/.test(origin);

/** Stands for the program on a shop's PC: what it is told lies beside the cloud box's papers. */
export async function startPrintProgram(port: number) {
  const { WebSocketServer } = await import('ws');
  const server = new WebSocketServer({
    port,
    host: '127.0.0.1',
    maxPayload: LARGEST_BYTES,
    verifyClient: ({ origin }: { origin?: string }) => isOwnPage(origin),
  });
  server.on('connection', (socket: WebSocket) => {
    hearErrors(socket);
    socket.on('message', (markup) => {
      keepPaper('电脑打印', String(markup));
      socket.send('ok');
    });
  });
  await new Promise<void>((resolve, reject) => {
    server.once('listening', resolve);
    server.once('error', reject);
  });
  const address = server.address();
  return {
    port: typeof address === 'object' && address ? address.port : port,
    close() {
      for (const socket of server.clients) socket.terminate();
      return new Promise((resolve) => server.close(resolve));
    },
  };
}
