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
    RestartableWorker.current?.end();
  }

  private worker: Promise<Worker> | undefined;
  private readonly address: Promise<string | URL>;
  private readonly listeners: Parameters<Worker['addEventListener']>[] = [];

  constructor(
    address: string | URL,
    private readonly options?: WorkerOptions,
  ) {
    RestartableWorker.current = this;
    this.address = lastingAddress(address);
  }

  addEventListener(...listener: Parameters<Worker['addEventListener']>) {
    this.listeners.push(listener);
  }

  postMessage(message: unknown) {
    this.worker ??= this.start();
    this.worker.then((worker) => worker.postMessage(message));
  }

  private async start() {
    const worker = new PageWorker(await this.address, this.options);
    for (const listener of this.listeners) worker.addEventListener(...listener);
    return worker;
  }

  private end() {
    this.worker?.then((worker) => worker.terminate());
    this.worker = undefined;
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
      await makeRoom(name);
      return openDatabaseAsync(name);
    }),

  /** Gives the files back to the browser; every database must be closed. */
  release: () => RestartableWorker.end(),
};
