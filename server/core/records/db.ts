import { randomUUID } from 'node:crypto';
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statfsSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { basename, dirname } from 'node:path';
import sqlite3, { type Database, type JSValue, type Statement } from 'node-sqlite3-wasm';
import { round } from '../../../src/core/numbers/DecimalMath';
import { storedHomeNumber } from '../../../src/core/texts/homeNumber';
import { plainName } from '../../../src/core/texts/plainName';
import { searchable } from '../../../src/core/texts/searchable';
import type { Rec } from './record';
import { FILL_SUMS, LATER_COLUMNS, SCHEMA } from './schema';

type Row = Record<string, JSValue>;

type Watcher = (kind: string, record?: Rec) => void;

const watchers = new Set<Watcher>();

/** Hears of every written record, and "" when anything may have changed. */
export function onWrite(watcher: Watcher) {
  watchers.add(watcher);
}

export const tellWritten: Watcher = (kind, record) => {
  for (const watcher of watchers) watcher(kind, record);
};

let database: Database | undefined;
let openFile = '';
let statements = new Map<string, Statement>();

export const isDbOpen = () => Boolean(database);

function opened() {
  if (!database) throw new Error('The database is not open');
  return database;
}

function isRunning(pid: number) {
  try {
    process.kill(pid, 0);
    return pid !== process.pid;
  } catch {
    return false;
  }
}

/** How often a process says that the file is still its own, and after how long nobody believes it. */
const CLAIM_MS = 10_000;
const CLAIM_ENDS_MS = 6 * CLAIM_MS;

let claimed: NodeJS.Timeout | undefined;

/** Two processes would damage the file; the lock that a killed one leaves behind is in the way. */
function claim(file: string) {
  mkdirSync(dirname(file), { recursive: true });
  const ownerFile = `${file}.pid`;
  // After a power cut some other process can have the number.
  const isClaimed =
    existsSync(ownerFile) && Date.now() - statSync(ownerFile).mtimeMs < CLAIM_ENDS_MS;
  const [owner, inode] = isClaimed ? readFileSync(ownerFile, 'utf8').split(' ').map(Number) : [0];
  // Whoever copies the folder of a running shop takes its claim along.
  const isCopy = inode && existsSync(file) && statSync(file).ino !== inode;
  if (owner && !isCopy && isRunning(owner)) {
    throw new Error(`${file} is in use by process ${owner}. End that one first`);
  }
  writeFileSync(ownerFile, String(process.pid));
  claimed = setInterval(() => {
    try {
      utimesSync(ownerFile, new Date(), new Date());
    } catch {
      // Without the file nobody is kept out, but the shop goes on.
    }
  }, CLAIM_MS).unref();
  rmSync(`${file}.lock`, { recursive: true, force: true });
}

/** What the program knows of the file: one more with each step that brings older files up to date. */
export const FILE_VERSION = 41;

export const fileVersion = () => value('PRAGMA user_version') ?? 0;

export const noteFileVersion = (version: number) => run(`PRAGMA user_version = ${Number(version)}`);

/** An older program would leave out what it doesn't know, and every figure would be wrong. */
function refuseNewer(file: string) {
  const version = fileVersion();
  if (version <= FILE_VERSION) return;
  closeDb();
  throw new Error(
    `${file} was saved by a newer version of Quillo: it has version ${version}, this one knows ${FILE_VERSION}. Start the newer one again`,
  );
}

/** What the disk has left for the shop's file. */
export function freeSpace() {
  if (openFile === ':memory:') return Number.POSITIVE_INFINITY;
  const { bavail, bsize } = statfsSync(dirname(openFile));
  return bavail * bsize;
}

/**
 * Our own lock is one that no other program sees: each takes itself for the last reader, and deletes the log
 * with the newest sales in it. Where it finds a folder in place of its index it reads all, and changes nothing.
 */
function keepOthersOut(file: string) {
  letOthersIn(file);
  mkdirSync(`${file}-shm`);
}

const letOthersIn = (file: string) => rmSync(`${file}-shm`, { recursive: true, force: true });

const writeBack = () => rows('PRAGMA wal_checkpoint(TRUNCATE)');

/** A program that had the file open before us has deleted the log: what it held is written back, and a new one begun. */
function keepLog() {
  if (openFile === ':memory:' || existsSync(`${openFile}-wal`)) return;
  rows('PRAGMA journal_mode = DELETE');
  rows('PRAGMA journal_mode = WAL');
  // The first reading makes it.
  rows('PRAGMA schema_version');
}

const QUIET_MS = 5_000;

/** The newest sales lie in a log beside the file. Once the till rests they go into it, so that a copy has them. */
export function writeBackWhenQuiet() {
  if (openFile === ':memory:') return;
  keepLog();
  const { size, mtimeMs } = statSync(`${openFile}-wal`);
  if (size && Date.now() - mtimeMs > QUIET_MS) writeBack();
}

/** A copy of the file as it is, beside it. */
export function copyFile(name: string) {
  if (openFile === ':memory:') return;
  writeBack();
  const copy = `${openFile}.${name}`;
  try {
    copyFileSync(openFile, copy);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOSPC') throw error;
    rmSync(copy, { force: true });
    const megabytes = Math.ceil((2 * statSync(openFile).size) / 1e6);
    throw new Error(
      `${openFile} has to be brought up to date, and the disk has no room for a copy from before. Free ${megabytes} MB and start again`,
    );
  }
}

function refuseDamaged(file: string, error: unknown): never {
  closeDb();
  if (!/malformed|not a database/i.test((error as Error).message)) throw error;
  const copies = readdirSync(dirname(file)).filter((name) =>
    name.startsWith(`${basename(file)}.v`),
  );
  const advice = copies.length
    ? `Copies from before an update lie beside it: ${copies.join(', ')}`
    : 'Put a copy in its place, or begin a new shop with --reset';
  throw new Error(`${file} is damaged. ${advice}`);
}

/** With `reset` everything in the file is lost. */
export function openDb(file: string, reset = false) {
  closeDb();
  if (file !== ':memory:') {
    claim(file);
    keepOthersOut(file);
  }
  if (reset) for (const end of ['', '-wal']) rmSync(file + end, { force: true });
  openFile = file;
  try {
    database = new sqlite3.Database(file);
    database.exec('PRAGMA locking_mode = EXCLUSIVE');
    database.exec('PRAGMA journal_mode = WAL');
    // What a till calls saved survives a power cut.
    database.exec('PRAGMA synchronous = FULL');
    database.exec('PRAGMA cache_size = -65536');
    database.function('searchable', searchable, { deterministic: true });
    database.function('plainName', plainName, { deterministic: true });
    database.function('homeNumber', storedHomeNumber, { deterministic: true });
    refuseNewer(file);
    // Stopped halfway, it would leave sums that an older program doesn't keep up to date.
    database.exec(`BEGIN IMMEDIATE; ${SCHEMA} COMMIT`);
    for (const [table, name] of LATER_COLUMNS) {
      if (value('SELECT 1 FROM pragma_table_info(?) WHERE name = ?', table, name)) continue;
      database.exec(`ALTER TABLE ${table} ADD COLUMN ${name} INTEGER NOT NULL DEFAULT 0`);
    }
  } catch (error) {
    refuseDamaged(file, error);
  }
  if (file !== ':memory:') {
    writeFileSync(`${file}.pid`, `${process.pid} ${statSync(file).ino}`);
  }
  opened().run('INSERT INTO opening(name, rev) SELECT ?, coalesce(max(rev), 0) FROM rec', [
    randomUUID(),
  ]);
  tellWritten('');
}

export function closeDb() {
  for (const statement of statements.values()) statement.finalize();
  statements = new Map();
  if (!database) return;
  database.close();
  database = undefined;
  clearInterval(claimed);
  letOthersIn(openFile);
  rmSync(`${openFile}.pid`, { force: true });
}

/** Every combination of conditions is a statement of its own. */
const MOST_STATEMENTS = 500;

function prepared(sql: string) {
  const known = statements.get(sql);
  if (known) return known;
  if (statements.size >= MOST_STATEMENTS) {
    const [[oldest, statement]] = statements;
    statements.delete(oldest);
    statement.finalize();
  }
  const statement = opened().prepare(sql);
  statements.set(sql, statement);
  return statement;
}

/** All rows of a query. Values are always bound. */
export function rows<T = Row>(sql: string, ...values: JSValue[]) {
  const found = prepared(sql).all(values) as Row[];
  for (const one of found) {
    for (const name in one) {
      const held = one[name];
      // Whole numbers of 16 digits come as another type, which no sum takes.
      if (typeof held === 'bigint') one[name] = Number(held);
      // A sum of 0.7 and 0.1 comes as 0.7999999999999999, and 0.8 metres would never be complete.
      else if (typeof held === 'number' && !Number.isInteger(held)) one[name] = round(held, 6);
    }
  }
  return found as T[];
}

export function row<T = Row>(sql: string, ...values: JSValue[]) {
  // `get` would leave the statement open, and an open one keeps the log from being written back.
  return rows<T>(sql, ...values)[0] as T | undefined;
}

/** The first column of the first row. */
export function value<T = number>(sql: string, ...values: JSValue[]) {
  const found = row(sql, ...values);
  return (found && Object.values(found)[0]) as T | undefined;
}

let isReadOnly = false;

/** Runs a query that must not change anything; it fails if it tries. */
export function readOnly<T>(query: () => T): T {
  isReadOnly = true;
  try {
    return query();
  } finally {
    isReadOnly = false;
  }
}

/** Whether the transaction under way has changed anything. */
let hasChanges = false;

export function run(sql: string, ...values: JSValue[]) {
  hasChanges = true;
  if (isReadOnly) throw new Error('Only a method that says who may call it can write: see `allow`');
  const statement = prepared(sql);
  try {
    return statement.run(values);
  } catch (error) {
    // It could never be used again: its next use would fail with the same error.
    statements.delete(sql);
    try {
      statement.finalize();
    } catch {}
    throw error;
  }
}

/** What is inserted at once: a wholesaler's bill has thousands of lines, and together they take a third less. */
const ROWS_AT_ONCE = 100;

/** Inserts rows, each with its values in the order of the columns named. */
export function insertAll(table: string, columns: string[], all: JSValue[][]) {
  const into = `INSERT INTO ${table}(${columns.join()}) VALUES`;
  const places = `(${columns.map(() => '?').join()})`;
  // Few rows, and the last ones, go one by one: each other number would be a statement of its own.
  const together = all.length - (all.length % ROWS_AT_ONCE);
  for (let from = 0; from < together; from += ROWS_AT_ONCE) {
    const some = all.slice(from, from + ROWS_AT_ONCE);
    run(into + some.map(() => places).join(), ...some.flat());
  }
  for (const values of all.slice(together)) run(into + places, ...values);
}

/** Works out anew what is otherwise only added to and taken off. */
export function sumUpAnew() {
  for (const table of Object.keys(FILL_SUMS)) run(`DELETE FROM ${table}`);
  for (const fill of Object.values(FILL_SUMS)) run(fill);
}

/** Everything that `work` writes, or nothing when it throws. */
export function transaction<T>(work: () => T): T {
  const db = opened();
  if (db.inTransaction) return work();
  run('BEGIN IMMEDIATE');
  hasChanges = false;
  try {
    const result = work();
    run('COMMIT');
    keepLog();
    return result;
  } catch (error) {
    const isStale = hasChanges;
    if (db.inTransaction) run('ROLLBACK');
    // What is known of thousands of goods is read anew only when it may be wrong.
    if (isStale) tellWritten('');
    throw error;
  }
}
