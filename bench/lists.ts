import { randomUUID } from 'node:crypto';
import { rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDb } from '../server/db';
import { prepareShop } from '../server/seed';
import { logIn } from '../server/testShop';

const file = join(tmpdir(), `${randomUUID()}.db`);
openDb(file);
prepareShop({ styles: 1000, sales: 20_000 });

const { ask } = logIn();
const year = new Date().getFullYear();
const LISTS: [title: string, method: string, form: object][] = [
  ['all sales of a shop', 'vx-rofa-sales-bill-list', { shopId: 11 }],
  ['its 300th page', 'vx-rofa-sales-bill-list', { shopId: 11, pageNo: 300 }],
  [
    'a year, by money',
    'vx-rofa-sales-bill-list',
    { proDateGte: `${year}-01-01`, orderBy: 'totalMoney desc' },
  ],
  ['by a customer’s name', 'vx-rofa-sales-bill-list', { searchToken: '王' }],
  ['money by account', 'vx-rofa-sales-bill-accountPaySum', { shopId: 11 }],
  ['goods with their stock', 'vx-dres-spu-list', { shopId: 11 }],
  [
    'figures of a month',
    'vx-rofa-index-diary',
    { startDate: `${year}-12-01`, endDate: `${year}-12-31` },
  ],
];

for (const [title, method, form] of LISTS) {
  const times = Array.from({ length: 9 }, () => {
    const start = performance.now();
    ask(method, { pageSize: 20, ...form });
    return performance.now() - start;
  }).sort((a, b) => a - b);
  console.log(`${title.padEnd(24)} ${times[4].toFixed(0).padStart(4)} ms   limit 150 ms`);
}

rmSync(file);
