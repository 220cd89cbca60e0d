import { randomUUID } from 'node:crypto';
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, renameSync, rmdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { closeDb, openDb } from '../core/records/db';
import { dateText } from '../core/records/record';
import { prepareShop, type SeedOptions } from './seed';

const WAIT_MS = 20;
/** Four minutes: a busy machine needs more than one to make a shop. */
const MOST_WAITS = 12_000;

function lock(folder: string) {
  for (let waits = 0; ; waits += 1) {
    try {
      mkdirSync(folder);
      return;
    } catch (error) {
      if (waits === MOST_WAITS) throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, WAIT_MS);
    }
  }
}

/** Making a shop takes seconds. Of the processes that need the same, one makes it for all. */
function originalShop(folder: string, options: Partial<SeedOptions>) {
  // Its coupons and bills have the days around today, which some tests have elsewhere.
  const name = ['shop', dateText(), ...Object.entries(options).flat()].join('-');
  const file = join(folder, `${name}.db`);
  mkdirSync(folder, { recursive: true });
  lock(`${file}.lock`);
  try {
    if (!existsSync(file)) {
      openDb(`${file}.new`);
      try {
        prepareShop(options);
      } finally {
        closeDb();
      }
      renameSync(`${file}.new`, file);
    }
    return file;
  } finally {
    rmdirSync(`${file}.lock`);
  }
}

/** The file of a new demonstration shop in the folder, where all tests of one run get theirs. */
export function copyDemoShop(folder: string, options: Partial<SeedOptions> = {}) {
  const copy = join(folder, `${randomUUID()}.db`);
  copyFileSync(originalShop(folder, options), copy);
  return copy;
}

/** Opens a demonstration shop of its own for a file of unit tests, or for a script. */
export function openDemoShop(options?: Partial<SeedOptions>) {
  const folder = process.env.TEST_SHOPS ?? mkdtempSync(join(tmpdir(), 'quillo-shops-'));
  openDb(copyDemoShop(folder, options));
}
