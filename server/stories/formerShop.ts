import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ownerOfShop } from '../core/people/session';
import { noteFileVersion, rows, run } from '../core/records/db';
import { insert } from '../core/records/record';
import { accountsOfShop, shop } from './openStory';
import { HERE } from './people';

/** What the program knew that wrote these records. */
const FILE_VERSION = 35;

/** All others are records. */
const TABLES = ['line', 'flow', 'sold', 'soldLine'];

type Stored = Record<string, string | number>;

function insertRow(table: string, row: Stored) {
  const columns = rows<{ name: string }>('SELECT name FROM pragma_table_info(?)', table);
  const values = columns.map(({ name }) => row[name] ?? (name === 'id' ? null : 0));
  run(`INSERT INTO ${table} VALUES(${values.map(() => '?').join()})`, ...values);
}

const byName = (kind: string, name: string): Record<string, number> =>
  Object.fromEntries(
    rows<{ id: number; name: string }>(
      `SELECT id, data ->> '${name}' name FROM rec WHERE kind = ? AND unitId = 1 AND flag = 1`,
      kind,
    ).map(({ id, name: own }) => [own, id]),
  );

/**
 * Puts all into the shop that a former program had written there in its first three days, by the usual rules.
 *
 * On the first day Anna, Gus, Ivy and Kim bought a coat each, Jack two of them, and Fay a dress and a shirt, all for cash.
 * Cleo, Emma and Leo took a coat on credit, and Mia a dress and a shirt. Dora recharged 1,000, and Hana ordered a coat
 * with 100 paid.
 *
 * Two days later Anna had another size for hers. Dora bought a dress from her recharged money, Gus a shirt with his 400
 * points, and Ivy a dress with her coupon. Emma paid her 400 by "Collect", and Leo 390, with 10 let off. Fay's dress came
 * back. Kim's coat did, too, and half of what that left her paid a dress. Mia recharged 1,000: 300 paid her debt.
 */
export function bringFormerRecords() {
  const owner = ownerOfShop({ unitId: 1, shopId: HERE });
  run("UPDATE rec SET flag = -1 WHERE kind = 'account' AND unitId = 1");
  for (const text of readFileSync(join(__dirname, 'formerShop.jsonl'), 'utf8').trim().split('\n')) {
    const [kind, stored] = JSON.parse(text);
    if (TABLES.includes(kind)) insertRow(kind, stored);
    else {
      const { createdBy: updatedBy, createdDate: updatedDate } = stored;
      insert(kind, { updatedBy, updatedDate, ...stored }, owner);
    }
  }
  noteFileVersion(FILE_VERSION);
  const goods = byName('dres_style', 'name');
  const customers = byName('sc_user_cust', 'userName');
  Object.assign(shop, { goods, customers, accounts: accountsOfShop() });
}
