import type { PushClient } from './PushClient';
import { randomUuid } from './randomUuid';

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 60_000;

/** Stands in an address, so it says nothing about who is logged in. */
const cid = randomUuid();

let source: EventSource | undefined;
let retry: ReturnType<typeof setTimeout> | undefined;

function connect(client: PushClient, pauseMs = FIRST_PAUSE_MS) {
  const connection = new EventSource(new URL(`push?cid=${cid}`, client.serverUrl()));
  let waitMs = pauseMs;
  connection.onopen = () => {
    waitMs = FIRST_PAUSE_MS;
    client.onEvent({ type: 'cid', cid });
  };
  connection.onmessage = ({ data }) => client.onEvent({ type: 'payload', payload: data });
  // The browser itself would give up when a gateway answers for a server that is restarting.
  connection.onerror = () => {
    connection.close();
    retry = setTimeout(() => connect(client, Math.min(waitMs * 2, LONGEST_PAUSE_MS)), waitMs);
  };
  source = connection;
}

function stop() {
  source?.close();
  clearTimeout(retry);
}

/** The server tells a browser over a connection that stays open; nobody taps notifications there. */
export const push = {
  start(client: PushClient) {
    stop();
    connect(client);
  },
  stop,
  onClick: (_listener: unknown) => () => undefined,
};
