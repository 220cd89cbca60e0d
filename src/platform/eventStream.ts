import { fetch } from 'expo/fetch';
import { netStatus } from './netStatus';

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 60_000;

/** Something that a server tells over a connection that stays open. */
export interface ServerEvent {
  /** "message" where the server gives none. */
  name: string;
  data: string;
}

interface Listener {
  /** Asked anew for each connection. */
  address(): string | URL;
  /** Who listens stands here, never in the address. */
  headers?(): Record<string, string>;
  onOpen?(): void;
  onEvent(event: ServerEvent): void;
  /** The connection broke or didn't come about; a server that refuses says so by a status. */
  onEnd?(status?: number): void;
}

/** Blocks without data only keep the connection open. */
function parse(block: string): ServerEvent | undefined {
  const fields = block.split(/\r?\n/).map((line) => /^(\w+): ?(.*)$/.exec(line) ?? []);
  const data = fields.filter(([, name]) => name === 'data').map(([, , text]) => text);
  const [, , name = 'message'] = fields.find(([, field]) => field === 'event') ?? [];
  return data.length ? { name, data: data.join('\n') } : undefined;
}

/** Hands on the events of a connection until it ends. */
export async function readEvents(
  stream: ReadableStream<Uint8Array>,
  onEvent: (event: ServerEvent) => void,
) {
  const reader = stream.getReader();
  const decoder = new TextDecoder();
  let rest = '';
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return;
    const blocks = (rest + decoder.decode(value, { stream: true })).split(/\r?\n\r?\n/);
    rest = blocks.pop() ?? '';
    for (const event of blocks.map(parse)) if (event) onEvent(event);
  }
}

/**
 * Listens to a server, again and again where the connection breaks, and at once when the network has
 * returned. Gives back what ends it.
 */
export function listenToServer({ address, headers, onOpen, onEvent, onEnd }: Listener) {
  const ended = new AbortController();
  const { signal } = ended;
  let pause: ReturnType<typeof setTimeout> | undefined;

  async function connect(pauseMs = FIRST_PAUSE_MS) {
    pause = undefined;
    let waitMs = pauseMs;
    let refusal: number | undefined;
    try {
      const { ok, body, status } = await fetch(String(address()), {
        headers: { Accept: 'text/event-stream', ...headers?.() },
        signal,
      });
      if (!ok) refusal = status;
      if (ok && body && !signal.aborted) {
        waitMs = FIRST_PAUSE_MS;
        onOpen?.();
        await readEvents(body, (event) => signal.aborted || onEvent(event));
      }
    } catch {
      // The network is gone, or nobody listens any more.
    }
    if (!signal.aborted) onEnd?.(refusal);
    if (signal.aborted) return;
    pause = setTimeout(() => connect(Math.min(waitMs * 2, LONGEST_PAUSE_MS)), waitMs);
  }

  const stopFollowing = netStatus.onReturn(() => {
    if (pause === undefined) return;
    clearTimeout(pause);
    connect();
  });
  connect();
  return () => {
    ended.abort();
    clearTimeout(pause);
    stopFollowing();
  };
}
