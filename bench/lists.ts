import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { demoLogins, startServer } from '../server/main';

const year = new Date().getFullYear();
const december = { proDateGte: `${year}-12-01`, proDateLte: `${year}-12-31` };
/** As the application asks them. */
const LISTS: [title: string, method: string, form: object][] = [
  ['all sales of a shop', 'vx-rofa-sales-bill-list', { shopId: 11 }],
  ['its 300th page', 'vx-rofa-sales-bill-list', { shopId: 11, pageNo: 300 }],
  [
    'a year, by money',
    'vx-rofa-sales-bill-list',
    { proDateGte: `${year}-01-01`, orderBy: 'totalMoney desc' },
  ],
  ['by a customer’s name', 'vx-rofa-sales-bill-list', { searchToken: '王' }],
  ['sales not paid up', 'vx-rofa-sales-bill-list', { verifyFlag: 0 }],
  ['sales paid up later', 'vx-rofa-sales-bill-list', { verifyFlag: 1 }],
  ['sales that can be sent', 'ql-142217', { shopId: 11 }],
  ['money by account', 'vx-rofa-sales-bill-accountPaySum', { shopId: 11 }],
  ['goods sold, one by one', 'vx-rofa-loadSeleDetailBill', december],
  ['to-dos', 'vx-rofa-todo-list', {}],
  ['goods with their stock', 'vx-dres-spu-list', { shopId: 11 }],
  ['figures of home', 'vx-rofa-index-diary', {}],
  [
    'figures of a month',
    'vx-rofa-index-diary',
    { startDate: `${year}-12-01`, endDate: `${year}-12-31` },
  ],
  ['summary of a month', 'vx-rofa-fetchDayEndSum', december],
  ['its best customers', 'vx-rofa-fetchStatisticsCustomerAnalyseData', december],
  // Five of them go by the first and the last day on which each customer ever bought something.
  ['crowds of customers', 'vx-mdm-fetchCustomerOperationsForNums', {}],
  ['crowds of the shop', 'vx-mdm-fetchCustomerOperationsRuleList', {}],
  // The month's 21,000 lines have to be put together by their 5,000 styles.
  ['profit by goods', 'vx-rofa-fetchProfitBySku', december],
  ['profit by bill', 'vx-rofa-fetchProfitByBill', december],
  ['staff by what they sold', 'vx-rofa-fetchStatisticsStaffPerformanceData', december],
];

type Ask = (apiKey: string, form: object) => Promise<{ rows: { id: number }[] }>;

/** So many customers owe a piece of clothing. */
async function sellOnCredit(ask: Ask, debtors: number) {
  const { rows: skus } = await ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 });
  const piece = { ...skus[0], id: undefined, num: 1, price: 100, realPrice: 100, money: 100 };
  const customers = await ask('vx-mdm-user-cust-list', { pageSize: debtors, flag: 1 });
  for (const { id: compId } of customers.rows) {
    const main = { hashKey: `debt ${compId}`, shopId: 11, compId, totalMoney: 100 };
    const form = { isPend: 0, main, details: [piece], payways: [], fin: { balance: -100 } };
    await ask('vx-rofa-saveBill', form);
  }
}

/** The processor's time for each list in a shop of this size, which others on the machine don't lengthen. */
async function measure(styles: number, sales: number) {
  const folder = mkdtempSync(join(tmpdir(), 'quillo-'));
  const dbFile = join(folder, 'shop.db');
  const size = ['--styles', `${styles}`, '--customers', `${styles}`, '--sales', `${sales}`];
  execFileSync('npx', ['tsx', 'server/demo/seed.ts', ...size], {
    env: { ...process.env, DB: dbFile },
    stdio: 'inherit',
  });
  const server = await startServer({ port: 0, dbFile });
  async function ask(fields: Record<string, string>) {
    const body = new URLSearchParams(fields);
    const reply = await fetch(`http://localhost:${server.port}/api.do`, { method: 'POST', body });
    const { code, msg, data } = await reply.json();
    if (code) throw new Error(msg);
    return data;
  }
  const [{ account: mobile, password }] = demoLogins;
  const { sessionId } = await ask({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password });
  const askAs = (apiKey: string, form: object) =>
    ask({ apiKey, sessionId, jsonParam: JSON.stringify(form) });
  await sellOnCredit(askAs, (styles * 3) / 10);
  const medians = [];
  for (const [, apiKey, form] of LISTS) {
    const jsonParam = JSON.stringify({ pageSize: 20, ...form });
    const times: number[] = [];
    for (let run = 0; run < 9; run += 1) {
      const start = process.cpuUsage();
      await ask({ apiKey, sessionId, jsonParam });
      const { user, system } = process.cpuUsage(start);
      times.push((user + system) / 1000);
    }
    medians.push(times.sort((a, b) => a - b)[4]);
  }
  await server.close();
  rmSync(folder, { recursive: true });
  return medians;
}

const small = await measure(500, 2000);
const large = await measure(5000, 20000);
const FAST_MS = 50;
for (const [index, [title]] of LISTS.entries()) {
  const limit = Math.max(FAST_MS, 3 * small[index]);
  const figure = (ms: number) => ms.toFixed(0).padStart(4);
  console.log(
    `${title.padEnd(24)} ${figure(large[index])} ms, a tenth of the shop ${figure(small[index])} ms   limit ${figure(limit)} ms`,
  );
}
