import { cpSync, mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { afterEach, expect, test } from 'vitest';
import { copyDemoShop } from '../../demo/demoShop';
import { logIn } from '../../testShop';
import { closeDb, openDb, writeBackWhenQuiet } from './db';

const folder = mkdtempSync(join(tmpdir(), 'quillo-file-'));
const customer = { userName: '新客', mobile: '13712345678' };

afterEach(closeDb);

const namesIn = () =>
  logIn()
    .ask('vx-mdm-user-cust-list')
    .rows.map(({ userName }: { userName: string }) => userName);

test('a copy of a running shop opens, with its newest records', () => {
  const own = join(folder, 'own');
  const file = copyDemoShop(own, { styles: 12, customers: 5, sales: 0 });
  openDb(file);
  logIn().ask('vx-mdm-saveCustomer', { userCust: customer });
  utimesSync(`${file}-wal`, 0, 0);
  writeBackWhenQuiet();
  cpSync(own, join(folder, 'copy'), { recursive: true });
  const copy = join(folder, 'copy', basename(file));
  rmSync(`${copy}-wal`, { force: true });

  // The one that runs is another process, as its claim says.
  writeFileSync(`${copy}.pid`, `${process.ppid} 1`);
  openDb(copy);
  expect(namesIn()).toContain(customer.userName);
});

test('a damaged file says so, and where copies lie', () => {
  const file = join(folder, 'shop.db');
  writeFileSync(file, 'x'.repeat(10_000));
  expect(() => openDb(file)).toThrow('is damaged. Put a copy');
  writeFileSync(`${file}.version3`, '');
  expect(() => openDb(file)).toThrow('shop.db.version3');
});
