import { Asset } from 'expo-asset';
import { deleteDatabaseAsync, openDatabaseAsync } from 'expo-sqlite';
import { t } from '../core/texts/i18n';
import { kvStore } from './kvStore';

/** The browser's store for database files has six places, and a file at work needs some beside it. */
const KEPT_FILES = 3;
const RECENT_FILES = 'databaseFiles';
const MOST_TRIES = 5;
const BETWEEN_TRIES_MS = 200;

interface Message {
  id: number;
  type: string;
  data: { nativeStatementId: number };
}

/**
 * The library's worker holds all database files as long as it lives, and the library never ends it.
 * This one can be ended, so that another tab gets the files, and begins anew when next used.
 */
class RestartableWorker {
  private static current?: RestartableWorker;
  static onLost?: () => void;

  static end() {
    RestartableWorker.current?.end();
  }

  static lose() {
    if (RestartableWorker.current) RestartableWorker.current.lose();
    else RestartableWorker.onLost?.();
  }

  private worker: Promise<Worker> | undefined;
  private readonly address: Promise<string | URL>;
  private readonly listeners: [type: 'message', listener: (event: MessageEvent) => void][] = [];
  private readonly unanswered = new Map<number, Message>();
  /** By statement: the library asks for them with each result. */
  private readonly columnNames = new Map<number, string[]>();

  constructor(
    address: string | URL,
    private readonly options?: WorkerOptions,
  ) {
    RestartableWorker.current = this;
    this.address = lastingAddress(address);
  }

  addEventListener(...listener: RestartableWorker['listeners'][number]) {
    this.listeners.push(listener);
  }

  postMessage(message: Message) {
    const { id, type, data } = message;
    const names = type === 'getColumnNames' && this.columnNames.get(data.nativeStatementId);
    if (names) return this.tell({ id, result: names });
    if (type === 'finalize') this.columnNames.delete(data.nativeStatementId);
    // It ends all of its statements.
    if (type === 'close') this.columnNames.clear();
    this.unanswered.set(id, message);
    this.worker ??= this.start();
    this.worker.then((worker) => worker.postMessage(message));
  }

  private async start() {
    const worker = new PageWorker(await this.address, this.options);
    worker.addEventListener('message', ({ data: { id, result } }) => {
      const message = this.unanswered.get(id);
      this.unanswered.delete(id);
      if (message?.type !== 'getColumnNames' || !result) return;
      this.columnNames.set(message.data.nativeStatementId, result);
    });
    for (const listener of this.listeners) worker.addEventListener(...listener);
    worker.addEventListener('error', () => this.lose());
    return worker;
  }

  private end() {
    this.worker?.then((worker) => worker.terminate());
    this.worker = undefined;
  }

  /** Whoever waits for a worker that couldn't be loaded, or broke down, would wait for ever. */
  private lose() {
    this.end();
    const ids = [...this.unanswered.keys()];
    this.unanswered.clear();
    for (const id of ids) this.tell({ id, error: t('serverRefused') });
    RestartableWorker.onLost?.();
  }

  private tell(data: object) {
    for (const [, listener] of this.listeners) listener(new MessageEvent('message', { data }));
  }
}

/** The address of a text in memory is taken back as soon as the first worker was made from it. */
async function lastingAddress(address: string | URL) {
  if (!String(address).startsWith('blob:')) return address;
  const script = await fetch(address);
  return URL.createObjectURL(await script.blob());
}

const PageWorker = globalThis.Worker;

/** The library makes its worker when it is first asked for something. */
async function withRestartableWorker<Result>(work: () => Promise<Result>) {
  globalThis.Worker = RestartableWorker as unknown as typeof Worker;
  try {
    return await work();
  } finally {
    globalThis.Worker = PageWorker;
  }
}

/** Deletes the files that were not used for the longest time: their shops are fetched again. */
async function makeRoom(name: string) {
  const known: string[] = JSON.parse((await kvStore.get(RECENT_FILES)) ?? '[]');
  const files = [name, ...known.filter((file) => file !== name)];
  await kvStore.set(RECENT_FILES, JSON.stringify(files.slice(0, KEPT_FILES)));
  for (const file of files.slice(KEPT_FILES)) await deleteDatabaseAsync(file);
}

export const sqlite = {
  openDatabaseAsync: (name: string) =>
    withRestartableWorker(async () => {
      for (let tries = 1; ; tries += 1) {
        try {
          await makeRoom(name);
          return await openDatabaseAsync(name);
        } catch (error) {
          // One that couldn't begin never will, and an ended one holds the files a moment longer.
          RestartableWorker.end();
          if (tries === MOST_TRIES) throw error;
          await new Promise((resolve) => setTimeout(resolve, BETWEEN_TRIES_MS));
        }
      }
    }),

  /** The worker begins with the largest file of all; it comes from the browser's own store then. */
  async fetchAhead() {
    const { default: library } = await import(
      // @ts-expect-error The package doesn't name it among its parts.
      '../../node_modules/expo-sqlite/web/wa-sqlite/wa-sqlite.wasm'
    );
    await fetch(Asset.fromModule(library).uri);
  },

  deleteDatabaseAsync: (name: string) => withRestartableWorker(() => deleteDatabaseAsync(name)),

  /** Gives the files back to the browser; every database must be closed. */
  release: () => RestartableWorker.end(),

  /** Lets go of files that are of no use any more, as if their worker had broken down. */
  giveUp: (_db: unknown) => RestartableWorker.lose(),

  /** What was open is closed then, and has to be opened again. */
  onLost(listener: () => void) {
    RestartableWorker.onLost = listener;
  },
};
