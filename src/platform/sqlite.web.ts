import { deleteDatabaseAsync, openDatabaseAsync } from 'expo-sqlite';
import { kvStore } from './kvStore';

/** The browser's store for database files has six places, and a file at work needs some beside it. */
const KEPT_FILES = 3;
const RECENT_FILES = 'databaseFiles';

/**
 * The library's worker holds all database files as long as it lives, and the library never ends it.
 * This one can be ended, so that another tab gets the files, and begins anew when next used.
 */
class RestartableWorker {
  private static current?: RestartableWorker;

  static end() {
    RestartableWorker.current?.worker?.terminate();
    if (RestartableWorker.current) RestartableWorker.current.worker = undefined;
  }

  private worker?: Worker;
  private readonly listeners: Parameters<Worker['addEventListener']>[] = [];

  constructor(
    private readonly url: URL,
    private readonly options?: WorkerOptions,
  ) {
    RestartableWorker.current = this;
  }

  addEventListener(...listener: Parameters<Worker['addEventListener']>) {
    this.listeners.push(listener);
    this.worker?.addEventListener(...listener);
  }

  postMessage(message: unknown) {
    if (!this.worker) {
      this.worker = new PageWorker(this.url, this.options);
      for (const listener of this.listeners) this.worker.addEventListener(...listener);
    }
    this.worker.postMessage(message);
  }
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
      await makeRoom(name);
      return openDatabaseAsync(name);
    }),

  /** Gives the files back to the browser; every database must be closed. */
  release: () => RestartableWorker.end(),
};
