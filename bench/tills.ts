import { execFileSync } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { demoLogins, startServer } from '../server/main';

const TILLS = 50;
const SECONDS = 20;
/** From one sale to the next, with a queue before each till. */
const BETWEEN_SALES_MS = 5000;

const folder = mkdtempSync(join(tmpdir(), 'quillo-'));
const dbFile = join(folder, 'large.db');
execFileSync(
  'npx',
  ['tsx', 'server/demo/seed.ts', '--styles', '5000', '--customers', '5000', '--sales', '5000'],
  { env: { ...process.env, DB: dbFile }, stdio: 'inherit' },
);
const server = await startServer({ port: 0, dbFile });

let lost = 0;
const waits: number[] = [];
const saves: number[] = [];

async function ask(fields: Record<string, string>, times = waits) {
  const start = performance.now();
  const body = new URLSearchParams(fields);
  const reply = await fetch(`http://localhost:${server.port}/api.do`, { method: 'POST', body })
    .then((response) => response.json())
    .catch(() => ({ code: -1, msg: 'lost' }));
  times.push(performance.now() - start);
  if (reply.code) lost += 1;
  return reply.data;
}

const [{ account: mobile, password }] = demoLogins;
const { sessionId } = await ask({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password });
const json = (apiKey: string, form: object) => ({
  apiKey,
  sessionId,
  jsonParam: JSON.stringify(form),
});
const { rows: goods } = await ask(
  json('vx-syncdata', { table: 'dres_style_detail', pageSize: 500 }),
);
const { rows: accounts } = await ask(json('vx-fin-acct-list-by-tenantReal', { shopId: 11 }));
const cash = accounts.find(({ chanId }: { chanId: number }) => chanId === 1) ?? accounts[0];

async function sell(till: number) {
  const { tenantSpuId, colorId, sizeId } = goods[(till * 7) % goods.length];
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 };
  const pay = { typeId: 1, accountId: cash.id, money: 100, payFlag: 1, tallyType: 1 };
  await ask(json('vx-syncdata', { table: 'dres_style', pageSize: 500, lastSyncTime: '' }));
  await ask(
    json('vx-rofa-saveBill', {
      isPend: 0,
      main: { hashKey: randomUUID(), shopId: 11, compId: 0, totalMoney: 100, totalNum: 1 },
      details: [line],
      payways: [pay],
      fin: { balance: 0 },
    }),
    saves,
  );
  await ask(json('vx-rofa-index-diary', {}));
}

const end = performance.now() + SECONDS * 1000;
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
await Promise.all(
  Array.from({ length: TILLS }, async (_, till) => {
    await wait((till * BETWEEN_SALES_MS) / TILLS);
    while (performance.now() < end) {
      await Promise.all([sell(till), wait(BETWEEN_SALES_MS)]);
    }
  }),
);
const longest = (times: number[]) => `${Math.max(...times).toFixed(0)} ms`;
console.log(
  `${TILLS} tills, ${saves.length} sales: longest wait for a save   ${longest(saves)}   limit 1000 ms`,
);
console.log(`longest wait for anything else             ${longest(waits)}`);
console.log(`lost requests                              ${lost}   limit 0`);

await server.close();
rmSync(folder, { recursive: true });
