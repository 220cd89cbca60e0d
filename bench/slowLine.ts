import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { fillLogin, openLogin } from '../e2e/login';
import { scan } from '../e2e/scan';
import { sellElsewhere } from '../e2e/sellElsewhere';
import { records } from '../server/core/records/record';
import { copyDemoShop } from '../server/demo/demoShop';
import { startServer } from '../server/main';
import { type Asked, openSlowLine, waitingInRow } from './slowLine/slowLine';

const HOME_FIGURES = 'vx-rofa-index-diary';
const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const folder = mkdtempSync(join(tmpdir(), 'quillo-'));
const server = await startServer({
  port: 0,
  dbFile: copyDemoShop(folder),
  staticDir: process.env.QUILLO_DIST ?? 'dist',
});
const line = await openSlowLine(server.port);
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM || undefined });
const page = await browser.newPage({
  baseURL: `http://localhost:${line.port}`,
  viewport: { width: 390, height: 844 },
  locale: 'zh-CN',
});
page.setDefaultTimeout(60_000);
const button = (name: string | RegExp) =>
  page.getByRole('button', { name }).filter({ visible: true });

/** What was asked until the line has been quiet for a while. */
async function askedBy(action: () => Promise<unknown>, page: Page): Promise<Asked[]> {
  const first = line.asked.length;
  await action();
  const isBusy = () => line.asked.slice(first).some(({ end }) => !end);
  for (let count = -1; count !== line.asked.length || isBusy(); ) {
    count = line.asked.length;
    await page.waitForTimeout(1500);
  }
  return line.asked.slice(first);
}

function print(title: string, figure: number | string, limit: string) {
  console.log(`${title.padEnd(46)} ${String(figure).padStart(6)}   limit ${limit}`);
  if (process.env.NAMES) console.log(names);
}
let names = '';
const note = (asked: Asked[]) => {
  const [first] = asked;
  names = asked
    .map(({ apiKey, begin, end = 0 }) =>
      [apiKey, begin - first.begin, end - first.begin].map((part) =>
        typeof part === 'number' ? Math.round(part) : part,
      ),
    )
    .join('\n');
};

await openLogin(page);
await button('密码登录').click();
// A phone number and a password take a while.
await page.waitForTimeout(10_000);
const began = performance.now();
await askedBy(async () => {
  await fillLogin(page);
  await page.getByText('同步完成').waitFor();
}, page);
const goods = line.asked.filter(({ apiKey }) => apiKey === 'vx-syncdata');
const since = (time = 0) => `${((time - began) / 1000).toFixed(1)} s`;
note(line.asked);
print('first login: the first goods are asked for', since(goods[0]?.begin), '5 s');
print('first login: everything is there', since(goods.at(-1)?.end), '18 s');

const later = await askedBy(() => page.reload(), page);
const figures = later.find(({ apiKey }) => apiKey === HOME_FIGURES);
const before = later.filter(({ begin }) => begin < (figures?.begin ?? 0));
note(later);
print('later start: requests before the home figures', before.length, '12');
print(
  'later start: until the home figures',
  `${((figures?.end ?? 0) - later[0].begin) / 1000}`.slice(0, 4),
  '3 s',
);

const SALES_ELSEWHERE = 10;
const during = await askedBy(async () => {
  for (let sale = 0; sale < SALES_ELSEWHERE; sale += 1) {
    sellElsewhere(`顾客${sale}`, `1371111220${sale}`);
    await page.waitForTimeout(200);
  }
}, page);
const renewals = during.filter(({ apiKey }) => apiKey === HOME_FIGURES);
note(during);
print(`${SALES_ELSEWHERE} sales elsewhere: requests for home’s figures`, renewals.length, '2');

// Home may have had something to say meanwhile.
await page.keyboard.press('Escape');
await page.waitForTimeout(1000);
const sale = await askedBy(() => button('新增 销售').click(), page);
note(sale);
print('new sale: requests that wait for each other', waitingInRow(sale), '4');

const [{ barcode }] = records('dres_style_detail', {}, boss);
await scan(page, String(barcode));
await page.waitForTimeout(3000);
const paying = await askedBy(() => button(/^去收款/).click(), page);
note(paying);
print('to paying: requests that wait for each other', waitingInRow(paying), '2');

await browser.close();
await line.close();
await server.close();
rmSync(folder, { recursive: true });
