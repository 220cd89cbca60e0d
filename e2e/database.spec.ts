import type { Page } from '@playwright/test';
import { call } from '../server/call';
import { type Rec, records } from '../server/core/records/record';
import { testControl } from '../server/core/testControl';
import { demoLogins } from '../server/demo/seed';
import { expect, test } from './shop';
import { untilSeen } from './untilSeen';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const synced = (page: Page) => expect(page.getByText('已同步')).toBeVisible();

/** The page of a logged-in boss that synchronises the shop and searches it. */
function open(page: Page) {
  const [{ account: mobile, password }] = demoLogins;
  const apiKey = 'vx-mdm-rofa-loginByPassword';
  const { data } = call({ apiKey, mobile, password, unitId: 1 });
  return page.goto(`/?gallery=database&user=${encodeURIComponent(JSON.stringify(data))}`);
}

const search = (page: Page, text: string) => page.getByPlaceholder('名称、拼音或条码').fill(text);

/** The first search may have met a database that was just going. */
const finds = (page: Page, { code, name }: Rec) =>
  untilSeen(page.getByText(`${code} ${name}`), async () => {
    await search(page, '');
    await search(page, code);
  });

test('goods are found by name, pinyin and barcode without the server', async ({ page }) => {
  await open(page);
  await synced(page);
  testControl.set('*', { drop: 'before' });
  await page.reload();
  await expect(page.getByText('数据同步失败')).toBeVisible();

  const [style] = records('dres_style', {}, boss);
  const detail = records('dres_style_detail', { tenantSpuId: style.id }, boss).at(-1);
  for (const text of [style.name, style.codepy, style.code]) {
    await search(page, text);
    await expect(page.getByText(`${style.code} ${style.name}`)).toBeVisible();
  }
  await search(page, String(detail?.barcode));
  await expect(page.getByTestId('found')).toHaveText([new RegExp(`^${style.name} \\S+ \\S+$`)]);
});

test('what a closed page left half written is completed', async ({ page, context }) => {
  const last = records('dres_style_detail', {}, boss).at(-1);
  testControl.set('vx-syncdata', { delayMs: 150 });
  await open(page);
  await expect(page.getByText('正在同步')).toBeVisible();
  await expect
    .poll(() => testControl.calls('vx-syncdata').filter((form) => form.lastSyncTime).length)
    .toBeGreaterThan(1);
  await page.close();

  const next = await context.newPage();
  await open(next);
  await synced(next);
  await search(next, String(last?.barcode));
  await expect(next.getByTestId('found')).toHaveCount(1);
});

test('a second tab says who has the data and can take them over, and back', async ({
  page,
  context,
}) => {
  const [style] = records('dres_style', {}, boss);
  await open(page);
  await synced(page);

  const second = await context.newPage();
  await open(second);
  await expect(second.getByText('已在另一个标签页中打开')).toBeVisible();
  await finds(page, style);

  await second.getByText('在此使用').click();
  await synced(second);
  await finds(second, style);

  await page.getByText('在此使用').click();
  await expect(second.getByText('已在另一个标签页中打开')).toBeVisible();
  await finds(page, style);
});

test('a database whose worker is lost opens anew, and nobody waits for it for ever', async ({
  page,
}) => {
  await page.addInitScript(() => {
    const { Worker } = window;
    const workers: Worker[] = [];
    window.Worker = class extends Worker {
      constructor(...args: ConstructorParameters<typeof Worker>) {
        super(...args);
        workers.push(this);
      }
    };
    Object.assign(window, {
      loseWorkers: () => {
        for (const worker of workers.splice(0)) {
          worker.terminate();
          worker.dispatchEvent(new ErrorEvent('error'));
        }
      },
    });
  });
  const [style] = records('dres_style', {}, boss);
  await open(page);
  await synced(page);
  await page.evaluate('loseWorkers()');
  await finds(page, style);

  await page.route(/worker/i, (route) => route.abort());
  await page.reload();
  await expect(page.getByText('操作失败')).toBeVisible();
});
