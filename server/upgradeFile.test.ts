/*
 * Checks that files begun with an older program go on with this one. Typically a test takes a
 * stored file or a demonstration shop, gives it the gaps of an older version by SQL and sets its
 * version back with `noteFileVersion`. `prepareShop` or `upgradeFile` then runs the steps from
 * that number on: 28 starts at `STEPS[28]`. Results are compared with figures noted or read
 * beforehand. The tests share one open database and one fixed date, so a test has to open its own
 * file before it logs in or reads totals.
 */
import {
  copyFileSync,
  existsSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import sqlite3 from 'node-sqlite3-wasm';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { forgetFormer, noteFormerSales } from './bill/sold';
import { param, saveParam } from './core/params';
import type { Form } from './core/people/session';
import { findSession } from './core/people/sessions';
import {
  closeDb,
  FILE_VERSION,
  fileVersion,
  noteFileVersion,
  openDb,
  rows,
  run,
  value,
} from './core/records/db';
import { addFlows } from './core/records/ledger';
import { dateText, get, insert } from './core/records/record';
import { recordFields } from './core/records/recordFields';
import { copyDemoShop, openDemoShop } from './demo/demoShop';
import { prepareShop } from './demo/seed';
import { logIn } from './testShop';
import { upgradeFile } from './upgradeFile';

/** Every record has these. */
const COMMON = new Set([
  'id',
  'unitId',
  'shopId',
  'flag',
  'ver',
  'createdBy',
  'createdDate',
  'updatedBy',
  'updatedDate',
]);
/**
 * Keys are kinds of records, values are field names parted by blanks. A kind without an entry
 * gives undefined in spite of this type, so readers need `?.`.
 */
const declared: Record<string, string> = recordFields;

const folder = mkdtempSync(join(tmpdir(), 'quillo-former-'));
// The stored files are of these days, and a demonstration shop goes on by itself.
beforeAll(() => {
  // Replacing `Date` alone leaves timers running as usual, so nothing that waits for one gets
  // stuck.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-12-24T12:00:00Z') });
});
// The database is closed before the folder goes, because the file opened last can still lie in it.
afterAll(() => {
  vi.useRealTimers();
  closeDb();
  rmSync(folder, { recursive: true });
});

/**
 * Rounding to cents keeps the noise of floating point sums out of the comparison. Without a
 * matching row the sum is null, not 0.
 */
const all = (what: string) => value('SELECT round(sum(num), 2) FROM total WHERE what = ?', what);
const figures = () => ({
  stock: all('stock'),
  balance: all('balance'),
  stored: all('stored'),
  score: all('score'),
  sold: value("SELECT round(sum(money), 2) FROM sold WHERE unitId = 1 AND proDate < date('now')"),
});

/** What reports read of whole days, and the same worked out from every sale and payment. */
const ofDays = () => ({
  sales: rows('SELECT * FROM soldDay'),
  payments: rows('SELECT * FROM accountDay'),
});
/**
 * Skips the first five columns of `soldDay`, which the query below names itself, and takes the
 * rest as sums. A further sum column is thus checked without a change here, as long as it stands
 * after those five and `sold` has a column of the same name.
 */
const ofSales = () => {
  const [, , , , , ...sums] = rows<{ name: string }>(
    "SELECT name FROM pragma_table_info('soldDay')",
  );
  // A column `money` becomes `round(sum(money), 6) money`. Rounding is needed because sums kept up
  // sale by sale and sums made in one go can differ in their last digits. Rows are compared by
  // position, so both sides have to come in the same order.
  return {
    sales: rows(`SELECT unitId, proDate, shopId, ownerIds, count(*) billNum,
        ${sums.map(({ name }) => `round(sum(${name}), 6) ${name}`).join()}
      FROM sold GROUP BY unitId, proDate, shopId, ownerIds`),
    payments: rows(`SELECT proDate, shopId, a accountId, kind, count(*) flowNum,
        round(sum(num), 6) money
      FROM flow JOIN rec ON rec.id = flow.bill WHERE what = 'account'
      GROUP BY proDate, shopId, a, kind`),
  };
};

/** One piece, for cash unless somebody owes it. */
function sell(boss: ReturnType<typeof logIn>, custId: number, hashKey: string, money = 600) {
  // Any goods will do, so the first size in the list is sold, and paid into the first account of
  // shop 11.
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail' }, { pageSize: '1' }).rows;
  const [account] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 600, realPrice: 600, money: 600 };
  const payway = { typeId: 1, accountId: account.id, money, payFlag: 1, tallyType: 1 };
  // The total stays 600 whatever is paid. With `money` 0 the form below has no payment at all, so
  // the customer owes the whole 600; a `custId` of 0 sells to nobody in particular.
  const main = { hashKey, compId: custId, totalNum: 1, totalMoney: 600, proDate: dateText() };
  const form = {
    isPend: 0,
    main,
    details: [line],
    payways: money ? [payway] : [],
    fin: { balance: 0 },
  };
  // Callers take the id of the new bill from `val`, and its `ver` where they cancel it.
  return boss.ask('vx-rofa-saveBill', form);
}

// The numbers are the totals that each stored file has to show after its upgrade, before anything
// more is sold.
test.each([
  ['2026-12-22', { stock: 4187, balance: -44680, stored: 3268, score: 13575 }],
  ['2026-12-23', { stock: 2782, balance: -55610, stored: 2968, score: 144495 }],
])('a shop that was begun on %s goes on with all it had', (day, noted) => {
  const file = join(folder, `${day}.db`);
  writeFileSync(file, gunzipSync(readFileSync(join(__dirname, 'formerFiles', `${day}.db.gz`))));
  openDb(file);
  prepareShop();
  expect(figures()).toMatchObject(noted);
  // `upgradeFile` copies the file before its first step and names the copy by the version it came
  // with, which is 0 for these files.
  expect(existsSync(`${file}.version0`)).toBe(true);
  const strangers = rows<{ vipFlag: number }>(
    "SELECT json_extract(data, '$.vipFlag') vipFlag FROM rec WHERE json_extract(data, '$.vipId') > 0 AND kind = 'sc_user_cust'",
  ).map(({ vipFlag }) => vipFlag);
  // Comparing the deviating flags with an empty list makes a failure show them. A customer with a
  // card but no flag gives null, which deviates too.
  expect(strangers.filter((flag) => flag !== 1)).toEqual([]);
  // Each shop knows with whom it has dealt.
  expect(
    value(`SELECT count(*) FROM rec sale JOIN rec buyer ON buyer.id = json_extract(sale.data, '$.compId')
      WHERE sale.kind = 'sale' AND sale.flag = 1 AND buyer.shopId <> sale.shopId
      AND instr(',' || ifnull(json_extract(buyer.data, '$.joinedShops'), '') || ',', ',' || sale.shopId || ',') = 0`),
  ).toBe(0);

  // From here on the shop has to work as well as add up: a new customer buys twice, and lists,
  // rank and figures have to follow.
  const boss = logIn();
  const sales = () => boss.ask('vx-rofa-sales-bill-list', { pageSize: 200 }).total;
  const before = sales();
  const { val: custId } = boss.ask('vx-mdm-saveCustomer', {
    userCust: { userName: '新客', mobile: '13712345678', rank: 0 },
  });
  sell(boss, custId, 'one');
  sell(boss, custId, 'two');
  expect(sales()).toBe(before + 2);
  expect(boss.ask('vx-mdm-user-cust-list', { id: custId }).rows[0].rank).toBeLessThan(3);
  expect(value('SELECT count(*) FROM sold WHERE compId = ?', custId)).toBe(2);
  expect(boss.ask('vx-rofa-todo-list', {})).toBeTruthy();
  // Two sales of one piece each: 4187 becomes 4185 in the first file, 2782 becomes 2780 in the
  // second.
  expect(all('stock')).toBe(noted.stock - 2);

  // Opening the file a second time has to change nothing. The version is now that of the program,
  // so no step runs again and the stock stays two below the noted figure.
  closeDb();
  openDb(file);
  prepareShop();
  expect(fileVersion()).toBe(FILE_VERSION);
  expect(all('stock')).toBe(noted.stock - 2);
  // After steps, sales and a second opening, the sums kept for each day still have to match those
  // worked out from single sales and payments.
  expect(ofDays()).toEqual(ofSales());
});

test('settings that came later are on in older shops, unless somebody has decided otherwise', () => {
  const file = join(folder, 'settings.db');
  writeFileSync(file, gunzipSync(readFileSync(join(__dirname, 'formerFiles/2026-12-23.db.gz'))));
  openDb(file);
  const session = { id: '', unitId: 1, shopId: 12, userId: 101, isBoss: true, origin: '' };
  // Saved before `prepareShop`, so the step that switches settings on finds a decision in shop 12
  // and none in shop 11.
  saveParam('shop', 12, 'rofa_return_price_mode', '0', session);
  prepareShop();
  const settings = (shopId: number) =>
    ['rofa_return_price_mode', 'electronic_receipts_enabled', 'show_chain_stock'].map((code) =>
      param('shop', shopId, code),
    );
  // Shop 12 keeps its '0' for returns but gets the two settings it had not decided on; shop 11
  // gets all three.
  expect([settings(11), settings(12)]).toEqual([
    ['1', '1', '1'],
    ['0', '1', '1'],
  ]);
});

test('older shops have a category for what goes from the till to the bank or home, by that name unless they gave it another', () => {
  const file = join(folder, 'transfers.db');
  writeFileSync(file, gunzipSync(readFileSync(join(__dirname, 'formerFiles/2026-12-23.db.gz'))));
  openDb(file);
  prepareShop();
  const names = () => {
    const { rows: found } = logIn().ask('vx-config-list-dict', { bizCode: 'own' });
    return found.map(({ typeId, codeName }: Form) => [typeId, codeName]);
  };
  const now = '自有账户互转、老板存取款';
  expect(names()).toEqual([
    [1002, now],
    [1003, now],
  ]);

  // Puts the former name back into both categories, as if the last step had not run yet.
  run(`UPDATE rec SET data = replace(data, '${now}', '自有账户互转') WHERE kind = 'sc_dict'`);
  const [{ id }] = logIn().ask('vx-config-list-dict', { bizCode: 'own' }).rows;
  // The first category, 1002, gets a name of the shop's own, while 1003 keeps the former one. The
  // step has to tell these two apart.
  logIn().ask('vx-config-save-dict', { id, typeId: 1002, codeName: '存款' });
  // Version 40 leaves just the last step, `nameOwnersMoney`, to run again.
  noteFileVersion(40);
  prepareShop();
  expect(names()).toEqual([
    [1002, '存款'],
    [1003, now],
  ]);
});

/** What customers have, and what their friends have got for them. */
const held = () => [
  rows(`SELECT what, a, round(num, 2) num FROM total
    WHERE what IN ('balance', 'stored', 'gift', 'score') AND num <> 0 ORDER BY what, a`),
  rows(`SELECT json_extract(data, '$.custId') who, flag, count(*) num FROM rec
    WHERE kind = 'custCoupon' GROUP BY 1, 2 ORDER BY 1, 2`),
  rows(`SELECT id, flag, json_extract(data, '$.giftMoney') money FROM rec
    WHERE kind = 'referralReward' ORDER BY id`),
];

test('sales on credit, returns and gifts of a former program stand as they did, and nobody has more or less for it', () => {
  const file = join(folder, 'gifts.db');
  writeFileSync(file, gunzipSync(readFileSync(join(__dirname, 'formerFiles/gifts.db.gz'))));
  openDb(file);
  // Read between opening and upgrading, so that whatever the steps add or take shows up as a
  // difference.
  const before = held();
  prepareShop();
  expect(held()).toEqual(before);
  // Nor does it come with the next sale of each.
  const boss = logIn();
  // Each customer with a valid sale is taken once, however many sales there are.
  const buyers = rows<{ id: number }>(
    `SELECT DISTINCT json_extract(data, '$.compId') id FROM rec
     WHERE kind = 'sale' AND flag = 1 AND unitId = 1 AND json_extract(data, '$.compId') > 0`,
  );
  // A new sale can make the program reckon up what older ones had earned. Cancelling it takes back
  // its own effect, so anything that remains would be a late gift for the former sales.
  for (const { id: custId } of buyers) {
    const { val: id } = sell(boss, custId, `next of ${custId}`);
    boss.ask('vx-rofa-cancellationBill', { id, hashKey: `not ${custId}` });
  }
  const [money, coupons, rewards] = held();
  expect([money, coupons]).toEqual(before.slice(0, 2));
  // New sales may add rewards of their own, so the lists needn't be equal. Those from before must
  // still be there with the same state and money.
  expect(rewards).toEqual(expect.arrayContaining(before[2]));
});

test.each(['gifts', '2026-12-25'])(
  'a remark on a sale of a former program brings nobody anything, and takes nothing: %s',
  (name) => {
    const file = join(folder, `remarks ${name}.db`);
    writeFileSync(file, gunzipSync(readFileSync(join(__dirname, `formerFiles/${name}.db.gz`))));
    openDb(file);
    prepareShop();
    const boss = logIn();
    // Sales to known customers of shop 11, without those paid by a times card.
    const sales = rows<{ id: number }>(
      `SELECT id FROM rec WHERE kind = 'sale' AND flag = 1 AND shopId = 11
       AND json_extract(data, '$.compId') > 0 AND json_extract(data, '$.timesCardId') IS NULL`,
    );
    const before = held();
    // The filter does the work as well: it saves each sale again with a remark and keeps those
    // that were accepted.
    const changed = sales.filter(({ id }) => {
      const { main, ...form } = boss.ask('vx-rofa-getBillFull', { id });
      // Asks for cash and coupons as a new sale would. That a sale has had its turn must therefore
      // be known from the file, not from the form.
      const given = { hashKey: `remark ${id}`, isPend: 0, giveBilledCash: 1, giveCoupons: 1 };
      // Those whose goods have come back can't be changed any more.
      const changes = { ...form, ...given, main: { ...main, rem: '送礼' } };
      // `post` hands over the code of the answer, so a refused change drops out here instead of
      // ending the test.
      return boss.post('vx-rofa-saveBill', changes).code === 0;
    });
    // If nearly every change were refused, the comparison below would hold without proving
    // anything.
    expect(changed.length).toBeGreaterThan(20);
    expect(held()).toEqual(before);
  },
);

test('debts, stock and cash that a huge amount had wiped out are there again', () => {
  openDemoShop({ sales: 10, styles: 24, customers: 12 });
  // Rows of 0 are left out, so it makes no difference whether a total of nothing has a row or not.
  const sums = () => [
    rows('SELECT * FROM total WHERE num <> 0'),
    rows('SELECT * FROM styleStock WHERE num <> 0'),
    ofDays(),
  ];
  const before = sums();
  run('UPDATE total SET num = 0');
  run('UPDATE styleStock SET num = 0');
  // Just the money of the days is wiped, while their counts stay. `ofDays` compares both, so the
  // step has to replace the sums; adding to them would double the counts.
  run('UPDATE soldDay SET money = 0');
  run('UPDATE accountDay SET money = 0');
  // Starts with `sumUpAnew`, which has to find every sum again from the records themselves.
  noteFileVersion(28);
  upgradeFile();
  expect(sums()).toEqual(before);
});

test('who was logged in stays so, and a copy of the file is no login', () => {
  openDemoShop({ sales: 0, styles: 24, customers: 12 });
  const { record, post } = logIn();
  const { sessionId } = record;
  // Puts the id that the client holds into the table as it is, the way files had it before that
  // step.
  run('UPDATE session SET id = ?', sessionId);
  const beforeIdsWereHidden = 29;
  noteFileVersion(beforeIdsWereHidden);
  upgradeFile();
  // The client still sends its old id and has to be let in, though the table now holds something
  // else.
  expect(post('vx-rofa-hasTodo').code).toBe(0);
  const copied = rows<{ id: string }>('SELECT id FROM session').map(({ id }) => id);
  expect(copied).not.toContain(sessionId);
  // What stands in the table must not work as an id either, or whoever has a copy of the file
  // could log in with it.
  for (const id of copied) expect(findSession(id, '')).toBeUndefined();
});

test('a contract for withdrawals goes on for the card that a shop had', () => {
  openDb(copyDemoShop(folder, { styles: 12, customers: 5, sales: 20 }));
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  insert('bankContract', { token: 'former', status: 1 }, session);
  // The contract above names no card. Version 14 starts with `nameContractCards`, which has to
  // supply it, or the contract would no longer count as signed.
  noteFileVersion(14);
  prepareShop();
  expect(logIn().ask('vx-mdm-merchant-getSignContract').status).toBe(1);
});

test('change that a former program had wiped off settled debts comes once from who had sold the goods', () => {
  openDb(copyDemoShop(folder, { styles: 12, customers: 5, sales: 0 }));
  const boss = logIn();
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '欠款', mobile: '13712345679' }).val;
  const [account] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  // Nothing is paid, so the customer owes the 600 of this sale.
  const { val: debt } = sell(boss, compId, 'owed', 0);
  const payways = [{ typeId: 1, accountId: account.id, money: 595, payFlag: 1, tallyType: 1 }];
  // Settles the debt without goods: 595 are paid and 5 let off, together the 600 in `verifyMoney`.
  const main = { hashKey: 'settled', compId, totalMoney: 595, favorMoney: 5, proDate: dateText() };
  const fin = { balance: 0, verifyBillIds: String(debt), verifyMoney: -600 };
  const { val } = boss.ask('vx-rofa-saveBill', { isPend: 0, main, details: [], payways, fin });
  const sold = () =>
    rows<{ money: number }>('SELECT money FROM sold WHERE compId = ? ORDER BY bill', compId).map(
      ({ money }) => money,
    );
  // The 5 let off lower the sale that was owed, 600 − 5 = 595, and the settling bill itself sold
  // nothing.
  expect(sold()).toEqual([595, 0]);

  // It came from who took the money.
  run("DELETE FROM flow WHERE bill = ? AND what = 'letOff'", val);
  addFlows(val, dateText(), [{ what: 'letOff', a: debt, b: 1, num: 5 }]);
  run('UPDATE sold SET letOff = 0, money = iif(bill = ?1, -5, 600) WHERE compId = ?2', val, compId);
  noteFileVersion(34);
  prepareShop();
  // The 5 have gone back to the sale once. Taken off twice, they would leave 590.
  expect(sold()).toEqual([595, 0]);

  // A sale whose voucher was worth more than it cost had lowered others by its change.
  const { val: sale } = sell(boss, compId, 'by voucher');
  // Adds a let-off of 3 that comes from the voucher sale and points at the old debt, which must
  // not lower that debt.
  addFlows(sale, dateText(), [{ what: 'letOff', a: debt, c: 1, num: 3 }]);
  forgetFormer();
  noteFormerSales();
  // Reckoned anew from the flows, the wrong 3 do show. This makes sure that the upgrade below has
  // something to put right.
  expect(sold()).not.toEqual([595, 0, 600]);
  noteFileVersion(25);
  prepareShop();
  expect(sold()).toEqual([595, 0, 600]);
  // Without the settling bill its row is gone and the let-off with it, so the first sale counts
  // its full 600 again beside the voucher sale.
  boss.ask('vx-rofa-cancellationBill', { id: val, hashKey: 'owed again' });
  expect(sold()).toEqual([600, 600]);
});

test('nobody waits any more for the goods of orders that a former program had cancelled', () => {
  openDb(copyDemoShop(folder, { styles: 12, customers: 5, sales: 0 }));
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  // One valid and one cancelled order, both with three pieces still to come.
  const orders = [1, -1].map((flag) => insert('order', { flag, diffNum: 3 }, session));
  // Starts with `endFormerOrders`, which has to clear the cancelled order and leave the valid one
  // at 3.
  noteFileVersion(33);
  prepareShop();
  const waiting = orders.map(({ id }) => get('order', id, session).diffNum);
  expect(waiting).toEqual([3, 0]);
});

test('names with accents are found on devices too, which copy what has changed', () => {
  openDb(copyDemoShop(folder, { styles: 12, customers: 5, sales: 0 }));
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  // The spelling still has its accent, as older programs stored it.
  insert('sc_user_cust', { userName: 'José', namePy: 'josé', mobile: '', rank: 0 }, session);
  const copied = (lastSyncTime = '') =>
    logIn().ask('vx-syncdata', { table: 'sc_user_cust', lastSyncTime });
  // The time of the first full copy; asking with it later brings what has changed since.
  const { lastSyncTime } = copied();
  noteFileVersion(17);
  prepareShop();
  // The array must match in length too, so the corrected customer has to come and no other. A step
  // that wrote unchanged records again would send them all to the devices.
  expect(copied(lastSyncTime).rows).toMatchObject([{ userName: 'José', namePy: 'jose' }]);
});

test('a file without the sums of its days gets them, and they follow each change', () => {
  const file = copyDemoShop(folder, { styles: 12, customers: 5, sales: 200 });
  openDb(file);
  const triggers = rows<{ name: string }>(
    "SELECT name FROM sqlite_master WHERE type = 'trigger' AND sql LIKE '%Day%'",
  );
  // In SQLite a trigger on another table outlives the table it writes to, and would make the next
  // sale fail. So the triggers go first, then the tables.
  for (const { name } of triggers) rows(`DROP TRIGGER ${name}`);
  for (const table of ['soldDay', 'accountDay']) rows(`DROP TABLE ${table}`);
  closeDb();
  // Opening alone has to build the tables, fill them and set the triggers; no `prepareShop`
  // follows here.
  openDb(file);
  // Two empty lists would be equal as well, so there has to be something to compare.
  expect(ofDays().sales.length).toBeGreaterThan(0);
  expect(ofDays()).toEqual(ofSales());

  const boss = logIn();
  // A sale and then its cancellation go through the new triggers, which have to add to the day and
  // take from it again.
  const { val: id, ver } = sell(boss, 0, 'one');
  expect(ofDays()).toEqual(ofSales());
  boss.ask('vx-rofa-cancellationBill', { id, ver, hashKey: 'cancelled' });
  expect(ofDays()).toEqual(ofSales());
});

test('a file that can’t be brought up to date stays as it was', () => {
  const file = copyDemoShop(folder, { styles: 12, customers: 5, sales: 0 });
  const read = (sql: string) => {
    const former = new sqlite3.Database(file);
    // In this mode SQLite reads a file with a write-ahead log without shared memory. It has to be
    // set before the first read; closing then frees the file for `openDb`.
    former.exec('PRAGMA locking_mode = EXCLUSIVE');
    const found = former.all(sql);
    former.close();
    return found;
  };
  read('DROP TABLE accountDay');
  read('DROP TABLE photoColor');
  // Tables and indexes share their names in SQLite, so this index keeps the missing table
  // `photoColor` from being made.
  read('CREATE INDEX photoColor ON rec(rev)');
  expect(() => openDb(file)).toThrow('photoColor');
  // `accountDay` was missing too and could have been made. That it still is shows that a failed
  // opening leaves no part of its work behind.
  expect(read("SELECT name FROM sqlite_master WHERE name = 'accountDay'")).toEqual([]);
});

test.each([0, 5, FILE_VERSION])(
  'what an older program did meanwhile to a file of version %i is made up for: sales without figures, and void ones that still count',
  (version) => {
    const file = join(folder, `both${version}.db`);
    writeFileSync(file, gunzipSync(readFileSync(join(__dirname, 'formerFiles/2026-12-23.db.gz'))));
    openDb(file);
    // Version 0 is tested on the file as it was stored. For the others it is upgraded first, and
    // then the version is set to where the older program found it.
    if (version) prepareShop();
    noteFileVersion(version);
    const sold = () => value('SELECT count(*) FROM sold');
    const whole = sold();
    // Two different sales: one loses its figures, the other is made void below while its figures
    // stay.
    const [lost, voided] = [0, 1].map((place) =>
      value('SELECT bill FROM sold LIMIT 1 OFFSET ?', place),
    );
    value('DELETE FROM sold WHERE bill = ? RETURNING bill', lost as number);
    value('UPDATE rec SET flag = -1 WHERE id = ? RETURNING id', voided as number);
    prepareShop();
    // With 100 sales at first, 99 are left after the deletion. The lost one comes back, which
    // makes 100, and the void one goes, which makes 99.
    expect(sold()).toBe((whole ?? 0) - 1);
    expect(value('SELECT count(*) FROM sold WHERE bill = ?', voided as number)).toBe(0);
  },
);

test('an older program refuses a newer file, and leaves it as it is', () => {
  const file = copyDemoShop(folder, { styles: 12, customers: 5, sales: 0 });
  openDb(file);
  noteFileVersion(FILE_VERSION + 1);
  // Closing writes the log back into the file, so the copy holds everything and can be compared
  // byte by byte.
  closeDb();
  copyFileSync(file, `${file}.same`);
  expect(() => openDb(file)).toThrow(`version ${FILE_VERSION + 1}`);
  expect(readFileSync(file).equals(readFileSync(`${file}.same`))).toBe(true);
  expect(existsSync(`${file}.pid`)).toBe(false);
});

test('the log of the file is written back while the shop sells', () => {
  const file = copyDemoShop(folder, { styles: 12, customers: 5, sales: 0 });
  openDb(file);
  const boss = logIn();
  // The size is taken after each sale, because a single look at the end could come just after the
  // log was written back.
  const sizes = Array.from({ length: 150 }, (_, number) => {
    sell(boss, 0, `sale ${number}`);
    return statSync(`${file}-wal`).size;
  });
  expect(Math.max(...sizes)).toBeLessThan(8 * 1024 * 1024);
  const kept = (form: Form) => form.hashKey?.startsWith('sale ');
  // Keeping the log small must not cost a sale: all 150 are listed, and a page of 200 has room for
  // them.
  expect(boss.ask('vx-rofa-sales-bill-list', { pageSize: 200 }).rows.filter(kept)).toHaveLength(
    150,
  );
});

test('each field that a new shop has is declared, so that lists of older shops know it', () => {
  // The other files of tests get the same shop.
  vi.useRealTimers();
  openDemoShop();
  // A kind that isn't declared at all gives undefined here, so all its fields but the common ones
  // are reported.
  const undeclared = rows<{ kind: string; name: string }>('SELECT kind, name FROM field').filter(
    ({ kind, name }) => !COMMON.has(name) && !declared[kind]?.split(' ').includes(name),
  );
  // They belong into recordFields.ts.
  expect(undeclared).toEqual([]);
});
