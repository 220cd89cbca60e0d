import { createServer, request } from 'node:http';
import { type AddressInfo, connect } from 'node:net';

/** A question to the server, as the device meets it. */
export interface Asked {
  apiKey: string;
  begin: number;
  /** Missing while no answer has come. */
  end?: number;
}

interface Line {
  /** From the question to the first byte of its answer. */
  answerMs: number;
  bytesPerMs: number;
}

const CHEAP_PHONE: Line = { answerMs: 400, bytesPerMs: 1500 / 8 };

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** A line as shops have them, before a server on this machine; it notes what is asked when. */
export async function openSlowLine(port: number, { answerMs, bytesPerMs } = CHEAP_PHONE) {
  const asked: Asked[] = [];
  // Answers come one after the other: the line isn't faster for several.
  let isFreeAt = 0;
  const proxy = createServer((from, to) => {
    const parts: Buffer[] = [];
    from.on('data', (part) => parts.push(part));
    from.on('end', () => {
      const body = Buffer.concat(parts);
      const apiKey = new URLSearchParams(body.toString()).get('apiKey') ?? '';
      const question: Asked = { apiKey, begin: performance.now() };
      if (apiKey) asked.push(question);
      const { url, method, headers } = from;
      const onward = request({ port, path: url, method, headers }, async (answer) => {
        // What the server tells by itself never ends.
        if (answer.headers['content-type']?.includes('event-stream')) {
          question.end = performance.now();
          to.writeHead(200, answer.headers);
          answer.pipe(to);
          return;
        }
        const pieces: Buffer[] = [];
        for await (const piece of answer) pieces.push(piece);
        const whole = Buffer.concat(pieces);
        const now = performance.now();
        isFreeAt = Math.max(isFreeAt, question.begin + answerMs, now) + whole.length / bytesPerMs;
        await wait(isFreeAt - now);
        question.end = performance.now();
        to.writeHead(answer.statusCode ?? 500, answer.headers);
        to.end(whole);
      });
      onward.on('error', () => to.destroy());
      onward.end(body);
    });
  });
  // Messages of the server go through at once: nobody waits for them.
  proxy.on('upgrade', ({ url, rawHeaders }, socket, head) => {
    const onward = connect(port, '127.0.0.1', () => {
      const headers = rawHeaders.map((part, index) => part + (index % 2 ? '\r\n' : ': '));
      onward.write(`GET ${url} HTTP/1.1\r\n${headers.join('')}\r\n`);
      onward.write(head);
      onward.pipe(socket).pipe(onward);
    });
    onward.on('error', () => socket.destroy());
    socket.on('error', () => onward.destroy());
  });
  await new Promise<void>((resolve) => proxy.listen(0, '127.0.0.1', resolve));
  return {
    port: (proxy.address() as AddressInfo).port,
    asked,
    close: () => new Promise((resolve) => proxy.close(resolve)),
  };
}

/** How many questions wait for one another's answers, at the most. */
export function waitingInRow(asked: Asked[]) {
  const depths: number[] = [];
  for (const [index, { begin }] of asked.entries()) {
    const before = asked
      .slice(0, index)
      .map(({ end = Number.POSITIVE_INFINITY }, earlier) => (end <= begin ? depths[earlier] : 0));
    depths.push(1 + Math.max(0, ...before));
  }
  return Math.max(0, ...depths);
}
