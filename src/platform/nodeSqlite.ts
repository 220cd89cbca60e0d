import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sqlite3, { type JSValue } from 'node-sqlite3-wasm';

// The processes of tests are ended from outside: what they leave goes with the folder of their run.
const { TEST_SHOPS } = process.env;
export const defaultDatabaseDirectory = mkdtempSync(join(TEST_SHOPS ?? tmpdir(), 'quillo-db-'));
if (!TEST_SHOPS) {
  process.on('exit', () => rmSync(defaultDatabaseDirectory, { recursive: true, force: true }));
}

/** Stands in for expo-sqlite in Node, so that tests and benchmarks use the real SQL. */
export async function openDatabaseAsync(name: string) {
  const db = new sqlite3.Database(join(defaultDatabaseDirectory, name));
  return {
    async runAsync(sql: string) {
      db.run(sql);
    },
    async prepareAsync(sql: string) {
      const statement = db.prepare(sql);
      const reads = /^\s*(SELECT|PRAGMA|WITH|EXPLAIN)/i.test(sql);
      return {
        async executeAsync(values: JSValue[] = []) {
          const rows = reads ? statement.all(values) : [];
          const { changes, lastInsertRowid } = reads
            ? { changes: 0, lastInsertRowid: 0 }
            : statement.run(values);
          return { changes, lastInsertRowId: lastInsertRowid, getAllAsync: async () => rows };
        },
        finalizeAsync: async () => statement.finalize(),
      };
    },
    closeAsync: async () => db.close(),
  };
}

export async function deleteDatabaseAsync(name: string) {
  rmSync(join(defaultDatabaseDirectory, name), { force: true });
}
