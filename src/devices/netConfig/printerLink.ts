import { timers } from '../../platform/timers';
import { wifiPhone } from '../../platform/wifiPhone';
import { wifiBridge } from '../wifi/WifiBridge';
import type { GatewayProbeResult, SetupPayload, SetupSendResult } from './netConfigTypes';

/** Where a printer listens on the network that it has opened. */
const GATEWAY = 'http://192.168.4.1';

const PROBES = 5;
const PROBE_LIMIT_MS = 2000;
const PAUSE_MS = 1000;
const SENDS = 3;
/** The printer tries the network before it answers. */
const SEND_LIMIT_MS = 30_000;

const TIMEOUT = 'timeout';
/** New printers of a model open networks of the same name. */
export const OTHER_PRINTER = 'other printer';

/** Asks whoever listens there; gives the status and the content, if that can be read. */
const ask = (path: string, limitMs: number, body?: object) =>
  wifiBridge.overWifi(() => exchange(path, limitMs, body));

async function exchange(path: string, limitMs: number, body?: object) {
  const controller = new AbortController();
  const stopTimer = timers.start(limitMs, () => controller.abort());
  try {
    const answer = await wifiPhone.fetch(`${GATEWAY}${path}`, {
      signal: controller.signal,
      ...(body && {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
      }),
    });
    const text = await answer.text();
    return { status: answer.status, content: contentOf(text) };
  } catch (error) {
    throw controller.signal.aborted ? new Error(TIMEOUT) : error;
  } finally {
    stopTimer();
  }
}

function contentOf(text: string) {
  try {
    return (JSON.parse(text) ?? {}) as Record<string, unknown>;
  } catch {
    return {};
  }
}

/** Repeats a call that failed until it works or was made so many times. */
async function repeat<Answer>(times: number, call: () => Promise<Answer>) {
  for (let attempts = 1; ; attempts += 1) {
    try {
      return { attempts, answer: await call() };
    } catch (error) {
      if (attempts === times) {
        return { attempts, message: (error as Error).message || 'network error' };
      }
      await timers.sleep(PAUSE_MS);
    }
  }
}

/** Rejects unless the printer listens. The shop's own router may have the same address. */
async function findPrinter(serialNo: string) {
  const { status, content } = await ask('/status', PROBE_LIMIT_MS);
  if (typeof content.serialNo !== 'string') throw new Error(`HTTP ${status}`);
  if (content.serialNo !== serialNo) throw new Error(OTHER_PRINTER);
}

/** Whether the phone is on the printer's own network. */
export async function probeGateway(serialNo: string): Promise<GatewayProbeResult> {
  const startedAt = Date.now();
  const { attempts, message } = await repeat(PROBES, () => findPrinter(serialNo));
  return {
    reachable: message === undefined,
    attempts,
    durationMs: Date.now() - startedAt,
    lastError: message,
  };
}

/** Tells the printer the shop's network. */
export async function sendSetup(payload: SetupPayload): Promise<SetupSendResult> {
  let isSent = false;
  const {
    attempts,
    answer,
    message = '',
  } = await repeat(SENDS, async () => {
    // The phone may be back on the shop's network by now, where nobody else must get the password.
    await findPrinter(payload.serialNo);
    isSent = true;
    return ask('/setup', SEND_LIMIT_MS, payload).catch((error) => {
      // Whether it got there can't be known: a printer that has changed networks answers no more.
      if (error.message === TIMEOUT) return undefined;
      throw error;
    });
  });
  if (message) return { kind: isSent ? 'network-error' : 'unreachable', attempts, message };
  if (!answer) return { kind: 'timeout', attempts };
  const { status, content } = answer;
  const { code, result } = content;
  if (typeof code !== 'number') return { kind: 'invalid-response', attempts, status };
  if (code === 0) return { kind: 'accepted', attempts };
  return { kind: 'rejected', attempts, code, result: result ? String(result) : undefined };
}
