import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { login } from '../e2e/login';
import { scan } from '../e2e/scan';
import { endQuestions } from '../e2e/shop';
import { saveParam } from '../server/core/params';
import { records } from '../server/core/records/record';
import { copyDemoShop } from '../server/demo/demoShop';
import { startServer } from '../server/main';

const LINES = 500;
const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const folder = mkdtempSync(join(tmpdir(), 'quillo-'));
const server = await startServer({
  port: 0,
  dbFile: copyDemoShop(folder),
  staticDir: process.env.QUILLO_DIST ?? 'dist',
});
// Each colour and size is a row of its own.
saveParam('shop', boss.shopId, 'merge_color_and_size', '0', boss);
endQuestions();
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM || undefined });
const page = await browser.newPage({
  baseURL: `http://localhost:${server.port}`,
  viewport: { width: 1280, height: 800 },
  locale: 'zh-CN',
});
await login(page);

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1].toFixed(0);

await page.getByRole('search').click();
await page.getByPlaceholder('搜索货品、客户、功能').fill('陈');
const customers = page.getByText(/^139\d{8}$/).filter({ visible: true });
await customers.first().click();
const opened: number[] = [];
for (let run = 0; run < 10; run += 1) {
  // Two presses within a second count as one.
  await page.waitForTimeout(1100);
  const time = await customers.nth((run + 1) % 2).evaluate(async (row) => {
    const former = document.querySelector('[data-testid="right"]');
    const start = performance.now();
    (row as HTMLElement).click();
    for (let shown = former; !shown || shown === former; ) {
      await new Promise(requestAnimationFrame);
      shown = document.querySelector('[data-testid="right"]');
    }
    return performance.now() - start;
  });
  opened.push(time);
}
console.log(`a tapped row shows its record beside it   ${median(opened)} ms   limit 100 ms`);

await page.getByRole('button', { name: '首页', exact: true }).click();
await page.getByRole('button', { name: '新增 销售' }).click();
await page.getByTestId('right').getByRole('checkbox').first().waitFor();
const codes = records('dres_style_detail', {}, boss).map(({ barcode }) => String(barcode));
await scan(page, ...codes.slice(0, LINES));
const due = page.getByTestId('due').filter({ visible: true });
let sum = '';
while (sum !== (await due.innerText())) {
  sum = await due.innerText();
  await page.waitForTimeout(3000);
}
const after = async (pieces: string[]) => {
  const scanned: number[] = [];
  for (const code of pieces) {
    const before = await due.innerText();
    const pause = page.evaluate(async () => {
      let longest = 0;
      let last = performance.now();
      for (const end = last + 1000; last < end; ) {
        const now = await new Promise<number>(requestAnimationFrame);
        longest = Math.max(longest, now - last);
        last = now;
      }
      return longest;
    });
    await scan(page, code);
    scanned.push(await pause);
    if (before === (await due.innerText())) console.log(`${code} isn’t on the bill`);
  }
  return median(scanned);
};
const more = await after(codes.slice(0, 10));
console.log(
  `from frame to frame after one more piece, ${LINES} lines   ${more} ms   none is lost: 17 ms`,
);
// A new line moves those below it: the browser lays out and paints all that are drawn in one go.
const others = await after(codes.slice(LINES, LINES + 10));
console.log(`the same, of other goods   ${others} ms   none is lost: 17 ms`);

await browser.close();
await server.close();
rmSync(folder, { recursive: true });
