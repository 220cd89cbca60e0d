import { randomUUID } from 'node:crypto';
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { basename, dirname } from 'node:path';
import sqlite3, { type Database, type JSValue, type Statement } from 'node-sqlite3-wasm';
import { RECEIVED_FIELDS } from '../../../src/bill/receivedMoney';
import type { Form } from '../people/session';

type Row = Record<string, JSValue>;

/** What was received for a bill. Only who asks in these very words gets it from the index of bills. */
export const RECEIVED = `round(${RECEIVED_FIELDS.map(
  (field) => `ifnull(json_extract(data, '$.${field}'), 0)`,
).join(' + ')}, 6)`;

/** What paid a bill, in the words of an index as well. */
export const PAID = `round(${['payMoney', 'storedPaid', 'giftPaid', 'grouponPaid', 'prepaid']
  .map((field) => `ifnull(json_extract(data, '$.${field}'), 0)`)
  .join(' + ')}, 6)`;

/** What reports add up of the sales of a day. */
const SOLD_SUMS = [
  'money',
  'cost',
  'num',
  'giftNum',
  'backMoney',
  'favorMoney',
  'actMoney',
  'coupMoney',
  'scoreMoney',
  'storedPaid',
  'giftPaid',
  'grouponPaid',
  'discount',
];

/** A row that comes (`new`) adds to the sums of its day, one that goes (`old`) is taken off. */
type Change = 'new' | 'old';
const SIGN = { new: '', old: '-' };

const countSale = (change: Change) => `INSERT INTO soldDay VALUES(
    ${change}.unitId, ${change}.proDate, ${change}.shopId, ${change}.ownerIds, ${SIGN[change]}1,
    ${SOLD_SUMS.map((name) => `${SIGN[change]}${change}.${name}`).join()})
  ON CONFLICT DO UPDATE SET billNum = billNum + excluded.billNum,
    ${SOLD_SUMS.map((name) => `${name} = round(${name} + excluded.${name}, 6)`).join()};
  DELETE FROM soldDay WHERE billNum = 0 AND unitId = ${change}.unitId AND proDate = ${change}.proDate;`;

// Neither the kind of a record changes nor the shop of a bill.
const countPayment = (change: Change) => `INSERT INTO accountDay
  SELECT ${change}.proDate, shopId, ${change}.a, kind, ${SIGN[change]}1, ${SIGN[change]}${change}.num
    FROM rec WHERE id = ${change}.bill
  ON CONFLICT DO UPDATE SET flowNum = flowNum + excluded.flowNum,
    money = round(money + excluded.money, 6);
  DELETE FROM accountDay WHERE flowNum = 0 AND proDate = ${change}.proDate;`;

const SCHEMA = `
  CREATE TABLE IF NOT EXISTS rec(
    id INTEGER PRIMARY KEY,
    kind TEXT NOT NULL,
    unitId INTEGER NOT NULL,
    shopId INTEGER NOT NULL,
    flag INTEGER NOT NULL,
    rev INTEGER NOT NULL,
    data TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS rec_by_kind ON rec(kind, unitId, flag);
  CREATE INDEX IF NOT EXISTS rec_by_rev ON rec(kind, rev);
  DROP INDEX IF EXISTS rec_by_style;
  CREATE INDEX IF NOT EXISTS rec_of_style ON rec(kind, json_extract(data, '$.tenantSpuId'))
    WHERE json_extract(data, '$.tenantSpuId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_barcode ON rec(json_extract(data, '$.barcode'))
    WHERE kind = 'dres_style_detail';
  DROP INDEX IF EXISTS rec_by_date;
  DROP INDEX IF EXISTS rec_bills;
  DROP INDEX IF EXISTS rec_of_bills;
  DROP INDEX IF EXISTS rec_bill_heads;
  -- Lists of bills, their sums and the figures of the day are read from this alone.
  CREATE INDEX IF NOT EXISTS rec_heads ON rec(kind, unitId,
    json_extract(data, '$.proDate'), json_extract(data, '$.billNo'), shopId, flag,
    json_extract(data, '$.compId'), json_extract(data, '$.srcType'),
    json_extract(data, '$.totalMoney'), json_extract(data, '$.totalNum'),
    json_extract(data, '$.payMoney'), json_extract(data, '$.salesNum'),
    json_extract(data, '$.backNum'), json_extract(data, '$.score'),
    json_extract(data, '$.verified'), json_extract(data, '$.rem'), ${RECEIVED},
    json_extract(data, '$.due'), json_extract(data, '$.verifiedBy'))
    WHERE json_extract(data, '$.proDate') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_key ON rec(json_extract(data, '$.hashKey'))
    WHERE json_extract(data, '$.hashKey') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_first_key ON rec(json_extract(data, '$.firstKey'))
    WHERE json_extract(data, '$.firstKey') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_origin ON rec(json_extract(data, '$.relBillId'))
    WHERE json_extract(data, '$.relBillId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_giver ON rec(json_extract(data, '$.givenBillId'))
    WHERE json_extract(data, '$.givenBillId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_user ON rec(json_extract(data, '$.usedBillId'))
    WHERE json_extract(data, '$.usedBillId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_verifier ON rec(json_extract(data, '$.verifiedBy'))
    WHERE json_extract(data, '$.verifiedBy') IS NOT NULL;
  -- The bills of one customer or supplier, which are few.
  CREATE INDEX IF NOT EXISTS rec_by_party ON rec(kind, json_extract(data, '$.compId'))
    WHERE json_extract(data, '$.compId') IS NOT NULL;
  -- What a customer owes and holds is worked out from all his bills, and read from this alone.
  CREATE INDEX IF NOT EXISTS rec_of_standing ON rec(json_extract(data, '$.compId'),
    json_extract(data, '$.settledAs'), flag, ${PAID}, json_extract(data, '$.due'), json_extract(data, '$.verified'),
    json_extract(data, '$.grouponPaid'), json_extract(data, '$.giftPaid'),
    json_extract(data, '$.srcType'), json_extract(data, '$.verifiedBy'),
    json_extract(data, '$.backNum'))
    WHERE kind = 'sale' AND json_extract(data, '$.compId') > 0;
  -- Bills of which an online payment failed are fewer still.
  CREATE INDEX IF NOT EXISTS rec_unpaid ON rec(kind, unitId) WHERE instr(data, '"payFlag":-1') > 0;
  -- So are those whose online payment is awaited, or was given up.
  CREATE INDEX IF NOT EXISTS rec_awaited ON rec(kind, unitId) WHERE instr(data, '"payFlag":0') > 0;
  -- Sales of which nothing was paid yet.
  CREATE INDEX IF NOT EXISTS rec_unsold ON rec(unitId)
    WHERE kind = 'sale' AND json_extract(data, '$.settledAs') = '?';
  -- Returned goods that brought their buyers vouchers back.
  CREATE INDEX IF NOT EXISTS rec_of_vouchers ON rec(unitId)
    WHERE json_extract(data, '$.vouchersBack') > 0;
  -- Who celebrates on a day of the year, and who does so by the moon.
  CREATE INDEX IF NOT EXISTS rec_by_birthday
    ON rec(unitId, substr(json_extract(data, '$.birthday'), 6, 5)) WHERE kind = 'sc_user_cust';
  CREATE INDEX IF NOT EXISTS rec_by_moon ON rec(unitId)
    WHERE kind = 'sc_user_cust' AND json_extract(data, '$.birthMd') <> '';
  -- Home counts the new customers after every sale.
  CREATE INDEX IF NOT EXISTS rec_by_entry
    ON rec(unitId, json_extract(data, '$.createdDate'), shopId, flag) WHERE kind = 'sc_user_cust';
  CREATE INDEX IF NOT EXISTS rec_by_customer ON rec(kind, json_extract(data, '$.custId'))
    WHERE json_extract(data, '$.custId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_coupon
    ON rec(json_extract(data, '$.coupId'), json_extract(data, '$.custId'), flag)
    WHERE json_extract(data, '$.coupId') IS NOT NULL;
  -- What became of thousands of coupons is counted from this alone.
  CREATE INDEX IF NOT EXISTS rec_of_coupons ON rec(unitId,
    json_extract(data, '$.coupId'), json_extract(data, '$.custId'), flag,
    json_extract(data, '$.expiresDate'), json_extract(data, '$.usedMoney'))
    WHERE kind = 'custCoupon';
  CREATE INDEX IF NOT EXISTS rec_of_messages ON rec(unitId,
    json_extract(data, '$.userId'), json_extract(data, '$.readFlag'),
    json_extract(data, '$.tagOne'), flag)
    WHERE kind = 'message';

  -- Which fields the records of a kind have: only these filter a list.
  CREATE TABLE IF NOT EXISTS field(kind TEXT, name TEXT, PRIMARY KEY(kind, name)) WITHOUT ROWID;

  CREATE TABLE IF NOT EXISTS line(
    id INTEGER PRIMARY KEY,
    bill INTEGER NOT NULL,
    kind TEXT NOT NULL,
    unitId INTEGER NOT NULL,
    shopId INTEGER NOT NULL,
    flag INTEGER NOT NULL,
    proDate TEXT NOT NULL,
    compId INTEGER NOT NULL,
    ownerId INTEGER NOT NULL,
    tenantSpuId INTEGER NOT NULL,
    colorId INTEGER NOT NULL,
    sizeId INTEGER NOT NULL,
    typeId INTEGER NOT NULL,
    num REAL NOT NULL,
    price REAL NOT NULL,
    realPrice REAL NOT NULL,
    money REAL NOT NULL,
    -- What the pieces cost the shop when they were sold.
    cost REAL NOT NULL,
    -- The line of the former bill that is returned or delivered with this one.
    relId INTEGER NOT NULL,
    data TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS line_by_origin ON line(relId) WHERE relId > 0;
  CREATE INDEX IF NOT EXISTS line_by_bill ON line(bill);
  CREATE INDEX IF NOT EXISTS line_by_date ON line(kind, proDate);
  CREATE INDEX IF NOT EXISTS line_by_style ON line(tenantSpuId, kind);
  CREATE INDEX IF NOT EXISTS line_by_party ON line(compId, kind);

  CREATE TABLE IF NOT EXISTS flow(
    id INTEGER PRIMARY KEY,
    bill INTEGER NOT NULL,
    what TEXT NOT NULL,
    a INTEGER NOT NULL,
    b INTEGER NOT NULL,
    c INTEGER NOT NULL,
    d INTEGER NOT NULL,
    num REAL NOT NULL,
    proDate TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS flow_by_bill ON flow(bill);
  CREATE INDEX IF NOT EXISTS flow_by_what ON flow(what, a, b, proDate);
  -- The records of an account are read from this alone.
  CREATE INDEX IF NOT EXISTS flow_of_account ON flow(a, proDate, bill, num) WHERE what = 'account';
  -- The stock of an earlier day is today's without what came and went since.
  CREATE INDEX IF NOT EXISTS flow_by_day ON flow(what, proDate, a, b, num);

  -- What came onto an account on a day, and left it, by the kind of bills.
  CREATE TABLE IF NOT EXISTS accountDay(
    proDate TEXT NOT NULL,
    shopId INTEGER NOT NULL,
    accountId INTEGER NOT NULL,
    kind TEXT NOT NULL,
    flowNum INTEGER NOT NULL,
    money REAL NOT NULL,
    PRIMARY KEY(proDate, shopId, accountId, kind)
  ) WITHOUT ROWID;
  INSERT INTO accountDay SELECT proDate, shopId, a, kind, count(*), round(sum(num), 6)
    FROM flow JOIN rec ON rec.id = flow.bill
    WHERE what = 'account' AND NOT EXISTS (SELECT 1 FROM accountDay)
    GROUP BY proDate, shopId, a, kind;
  CREATE TRIGGER IF NOT EXISTS payment_added AFTER INSERT ON flow WHEN new.what = 'account'
    BEGIN ${countPayment('new')} END;
  CREATE TRIGGER IF NOT EXISTS payment_removed AFTER DELETE ON flow WHEN old.what = 'account'
    BEGIN ${countPayment('old')} END;
  CREATE TRIGGER IF NOT EXISTS payment_changed AFTER UPDATE ON flow WHEN old.what = 'account'
    BEGIN ${countPayment('old')} ${countPayment('new')} END;

  -- What each sale counts for in reports, and what each of its lines does. Both lie in the order of
  -- their days, so that a month is read in one go.
  CREATE TABLE IF NOT EXISTS sold(
    unitId INTEGER NOT NULL,
    proDate TEXT NOT NULL,
    bill INTEGER NOT NULL,
    shopId INTEGER NOT NULL,
    hour INTEGER NOT NULL,
    compId INTEGER NOT NULL,
    ownerIds TEXT NOT NULL,
    money REAL NOT NULL,
    cost REAL NOT NULL,
    num REAL NOT NULL,
    -- Of these pieces: given away, and brought back with their money.
    giftNum REAL NOT NULL,
    backNum REAL NOT NULL,
    backMoney REAL NOT NULL,
    -- What was taken off, and what was paid otherwise than with money.
    favorMoney REAL NOT NULL,
    actMoney REAL NOT NULL,
    coupMoney REAL NOT NULL,
    scoreMoney REAL NOT NULL,
    storedPaid REAL NOT NULL,
    giftPaid REAL NOT NULL,
    grouponPaid REAL NOT NULL,
    -- List prices less what the goods came to.
    discount REAL NOT NULL,
    -- What was let off later, when the customer paid his debt.
    letOff REAL NOT NULL DEFAULT 0,
    PRIMARY KEY(unitId, proDate, bill)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS sold_by_bill ON sold(bill);
  DROP INDEX IF EXISTS sold_by_party;
  -- What customers bought, and when, is read from this alone.
  CREATE INDEX IF NOT EXISTS sold_of_party ON sold(compId, proDate, num, backNum, money)
    WHERE compId > 0;
  -- The sums of a day's sales, by shop and by who made them: a month has a hundred times as many sales.
  CREATE TABLE IF NOT EXISTS soldDay(
    unitId INTEGER NOT NULL,
    proDate TEXT NOT NULL,
    shopId INTEGER NOT NULL,
    ownerIds TEXT NOT NULL,
    billNum INTEGER NOT NULL,
    ${SOLD_SUMS.map((name) => `${name} REAL NOT NULL`).join()},
    PRIMARY KEY(unitId, proDate, shopId, ownerIds)
  ) WITHOUT ROWID;
  INSERT INTO soldDay SELECT unitId, proDate, shopId, ownerIds, count(*),
    ${SOLD_SUMS.map((name) => `round(sum(${name}), 6)`).join()} FROM sold
    WHERE NOT EXISTS (SELECT 1 FROM soldDay) GROUP BY unitId, proDate, shopId, ownerIds;
  CREATE TRIGGER IF NOT EXISTS sold_added AFTER INSERT ON sold BEGIN ${countSale('new')} END;
  CREATE TRIGGER IF NOT EXISTS sold_removed AFTER DELETE ON sold BEGIN ${countSale('old')} END;
  CREATE TRIGGER IF NOT EXISTS sold_changed AFTER UPDATE ON sold
    BEGIN ${countSale('old')} ${countSale('new')} END;
  CREATE TABLE IF NOT EXISTS soldLine(
    unitId INTEGER NOT NULL,
    proDate TEXT NOT NULL,
    bill INTEGER NOT NULL,
    place INTEGER NOT NULL,
    shopId INTEGER NOT NULL,
    tenantSpuId INTEGER NOT NULL,
    money REAL NOT NULL,
    cost REAL NOT NULL,
    num REAL NOT NULL,
    discount REAL NOT NULL,
    colorId INTEGER NOT NULL DEFAULT 0,
    sizeId INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY(unitId, proDate, bill, place)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS soldLine_by_bill ON soldLine(bill);
  -- When goods sold last is read from this alone.
  CREATE INDEX IF NOT EXISTS soldLine_by_style ON soldLine(unitId, tenantSpuId, proDate, shopId, num);

  CREATE TABLE IF NOT EXISTS total(
    what TEXT, a INTEGER, b INTEGER, c INTEGER, d INTEGER, num REAL NOT NULL,
    PRIMARY KEY(what, a, b, c, d)
  ) WITHOUT ROWID;
  DROP INDEX IF EXISTS total_by_style;
  -- What there is of a style, and of every colour and size, is read from this alone.
  CREATE INDEX IF NOT EXISTS total_of_style ON total(what, b, c, d, a, num);
  -- The same for whole styles: what a shop has is told at home after every sale.
  CREATE TABLE IF NOT EXISTS styleStock(
    shopId INTEGER, styleId INTEGER, num REAL NOT NULL, PRIMARY KEY(shopId, styleId)
  ) WITHOUT ROWID;
  INSERT INTO styleStock SELECT a, b, round(sum(num), 6) FROM total
    WHERE what = 'stock' AND NOT EXISTS (SELECT 1 FROM styleStock) GROUP BY a, b;
  CREATE TRIGGER IF NOT EXISTS stock_added AFTER INSERT ON flow WHEN new.what = 'stock' BEGIN
    INSERT INTO styleStock VALUES(new.a, new.b, new.num)
    ON CONFLICT DO UPDATE SET num = round(num + new.num, 6);
  END;
  CREATE TRIGGER IF NOT EXISTS stock_removed AFTER DELETE ON flow WHEN old.what = 'stock' BEGIN
    UPDATE styleStock SET num = round(num - old.num, 6) WHERE shopId = old.a AND styleId = old.b;
  END;
  CREATE TRIGGER IF NOT EXISTS flow_added AFTER INSERT ON flow BEGIN
    INSERT INTO total VALUES(new.what, new.a, new.b, new.c, new.d, new.num)
    ON CONFLICT DO UPDATE SET num = round(num + new.num, 6);
  END;
  CREATE TRIGGER IF NOT EXISTS flow_removed AFTER DELETE ON flow BEGIN
    UPDATE total SET num = round(num - old.num, 6)
    WHERE what = old.what AND a = old.a AND b = old.b AND c = old.c AND d = old.d;
  END;

  -- The pieces that shops have, and what each bill did to them, with names for the ledger's columns.
  CREATE VIEW IF NOT EXISTS stock AS
    SELECT a shopId, b tenantSpuId, c colorId, d sizeId, num FROM total WHERE what = 'stock';
  CREATE VIEW IF NOT EXISTS seasonalStock AS
    SELECT a shopId, b tenantSpuId, c colorId, d sizeId, num FROM total WHERE what = 'seasonal';
  CREATE VIEW IF NOT EXISTS stockMove AS
    SELECT id, bill, proDate, a shopId, b tenantSpuId, c colorId, d sizeId, num
    FROM flow WHERE what = 'stock';
  -- The same for questions about days: by itself the database would go through shop after shop.
  CREATE VIEW IF NOT EXISTS stockMoveByDay AS
    SELECT id, bill, proDate, a shopId, b tenantSpuId, c colorId, d sizeId, num
    FROM flow INDEXED BY flow_by_day WHERE what = 'stock';
  -- Pieces that came back on a bill which names no sale, from the line that sold them to the one that took them.
  CREATE VIEW IF NOT EXISTS returnedPiece AS
    SELECT bill, a soldLine, b backLine, num FROM flow WHERE what = 'returned';
  -- What a bill has paid (repaid) or let off (letOff) of a sale that was owed. Where only the goods of the sale are
  -- cheaper for it, the debt stood on another one, or nobody owed anything.
  CREATE VIEW IF NOT EXISTS debtMark AS
    SELECT bill, proDate, what, a sale, b isOtherDebt, c isNoDebt, num
    FROM flow WHERE what IN ('repaid', 'letOff');
  CREATE VIEW IF NOT EXISTS accountMove AS
    SELECT id, bill, proDate, a accountId, num FROM flow WHERE what = 'account';

  -- What was counted in stock checks beside what the shop had then; a size can be on several bills.
  CREATE TABLE IF NOT EXISTS checkLine(
    plan INTEGER NOT NULL,
    tenantSpuId INTEGER NOT NULL,
    colorId INTEGER NOT NULL,
    sizeId INTEGER NOT NULL,
    bill INTEGER NOT NULL,
    place INTEGER NOT NULL,
    num REAL NOT NULL,
    stockNum REAL NOT NULL,
    rem TEXT NOT NULL,
    -- The stock was corrected by hand since.
    isSettled INTEGER NOT NULL DEFAULT 0,
    countedAt INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY(plan, tenantSpuId, colorId, sizeId, bill)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS checkLine_by_bill ON checkLine(bill, place);
  -- What came out when a plan was processed.
  CREATE TABLE IF NOT EXISTS checkResult(
    plan INTEGER NOT NULL,
    tenantSpuId INTEGER NOT NULL,
    colorId INTEGER NOT NULL,
    sizeId INTEGER NOT NULL,
    isCounted INTEGER NOT NULL,
    num REAL NOT NULL,
    diffNum REAL NOT NULL,
    PRIMARY KEY(plan, tenantSpuId, colorId, sizeId)
  ) WITHOUT ROWID;

  -- Revisions count on with each opening. After a restored backup other changes have the numbers
  -- that devices know: a device's number holds only up to where the next opening began.
  CREATE TABLE IF NOT EXISTS opening(id INTEGER PRIMARY KEY, name TEXT NOT NULL, rev INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS counter(name TEXT PRIMARY KEY, num INTEGER NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS sent(
    key TEXT, unitId INTEGER, form TEXT NOT NULL, reply TEXT NOT NULL,
    PRIMARY KEY(key, unitId)
  ) WITHOUT ROWID;
  -- The records behind each of these, as the save has left them.
  CREATE TABLE IF NOT EXISTS savedRecords(
    key TEXT, unitId INTEGER, records TEXT NOT NULL,
    PRIMARY KEY(key, unitId)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS session(
    id TEXT PRIMARY KEY, userId INTEGER NOT NULL, data TEXT NOT NULL
  ) WITHOUT ROWID;
  -- What customers open on their phones, by tokens that nobody guesses.
  CREATE TABLE IF NOT EXISTS customerLink(
    token TEXT PRIMARY KEY, kind TEXT NOT NULL, id INTEGER NOT NULL, proof TEXT NOT NULL,
    UNIQUE(kind, id, proof)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS file(id TEXT PRIMARY KEY, type TEXT NOT NULL, content BLOB NOT NULL);
  -- The colours of photos whose ids don't end with them.
  CREATE TABLE IF NOT EXISTS photoColor(id TEXT PRIMARY KEY, color TEXT NOT NULL) WITHOUT ROWID;
`;

/** Columns that tables of older files lack. */
const LATER_COLUMNS = [
  ['checkLine', 'isSettled'],
  ['checkLine', 'countedAt'],
  ['soldLine', 'colorId'],
  ['soldLine', 'sizeId'],
  ['sold', 'letOff'],
];

type Watcher = (kind: string, record?: Form) => void;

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
export const FILE_VERSION = 14;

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

const writeBack = () => rows('PRAGMA wal_checkpoint(TRUNCATE)');

const QUIET_MS = 5_000;

/** The newest sales lie in a log beside the file. Once the till rests they go into it, so that a copy has them. */
export function writeBackWhenQuiet() {
  const log = `${openFile}-wal`;
  if (openFile === ':memory:' || !existsSync(log)) return;
  const { size, mtimeMs } = statSync(log);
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
  if (file !== ':memory:') claim(file);
  if (reset) for (const end of ['', '-wal', '-shm']) rmSync(file + end, { force: true });
  openFile = file;
  try {
    database = new sqlite3.Database(file);
    database.exec('PRAGMA locking_mode = EXCLUSIVE');
    database.exec('PRAGMA journal_mode = WAL');
    // What a till calls saved survives a power cut.
    database.exec('PRAGMA synchronous = FULL');
    database.exec('PRAGMA cache_size = -65536');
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
  return prepared(sql).all(values) as T[];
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

/** Everything that `work` writes, or nothing when it throws. */
export function transaction<T>(work: () => T): T {
  const db = opened();
  if (db.inTransaction) return work();
  run('BEGIN IMMEDIATE');
  hasChanges = false;
  try {
    const result = work();
    run('COMMIT');
    return result;
  } catch (error) {
    const isStale = hasChanges;
    if (db.inTransaction) run('ROLLBACK');
    // What is known of thousands of goods is read anew only when it may be wrong.
    if (isStale) tellWritten('');
    throw error;
  }
}
