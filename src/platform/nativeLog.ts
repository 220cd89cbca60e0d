import dayjs from 'dayjs';
import { AppState } from 'react-native';
import { DateUtl, shopNow } from '../core/numbers/DateUtl';
import { logFiles } from './logFiles';

interface LogConfig {
  maxFileBytes: number;
  keptDays: number;
  uploadUrl: string;
  [field: string]: unknown;
}

const FLUSH_AFTER_MS = 5000;

let config: LogConfig = { maxFileBytes: 0, keptDays: 0, uploadUrl: '' };
let params: Record<string, unknown> = {};
let waiting: string[] = [];
let timer: ReturnType<typeof setTimeout> | undefined;
let lastWrite: Promise<void> = Promise.resolve();

async function write(lines: string[]) {
  const day = DateUtl.dateStr();
  const sizes = await logFiles.sizes();
  if ((sizes[day] ?? 0) < config.maxFileBytes) await logFiles.append(day, lines.join(''));
  const oldest = DateUtl.daysAgo(config.keptDays);
  for (const old of Object.keys(sizes).filter((other) => other < oldest)) {
    await logFiles.remove(old);
  }
}

function flush() {
  clearTimeout(timer);
  timer = undefined;
  const lines = waiting;
  waiting = [];
  // A full disk must not stop the application: its log ends there.
  if (lines.length) lastWrite = lastWrite.then(() => write(lines)).catch(() => undefined);
  return lastWrite;
}

/** Keeps the log on the device, one file a day, until the server asks for it. */
export const nativeLog = {
  setup(initial: LogConfig) {
    config = initial;
    params = initial;
    AppState.addEventListener('change', (state) => {
      if (state !== 'active') flush();
    });
  },

  /** Goes along with every upload. */
  setParams(fields: Record<string, unknown>) {
    params = fields;
  },

  log(type: number, text: string) {
    waiting.push(`${dayjs(shopNow()).format('HH:mm:ss.SSS')} ${type} ${text}\n`);
    timer ??= setTimeout(flush, FLUSH_AFTER_MS);
  },

  flush,

  async filesInfo() {
    await flush();
    return logFiles.sizes();
  },

  async upload(key: string) {
    await flush();
    const { ok, status } = await fetch(config.uploadUrl, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ...params, key, log: await logFiles.read(key) }),
    });
    if (!ok) throw new Error(`The log can't be uploaded (${status})`);
  },
};
