import { readFileSync } from 'node:fs';
import type { Browser, Locator, Page } from '@playwright/test';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import { saveParam } from '../server/core/params';
import { insert, records, update } from '../server/core/record';
import { login } from './login';
import { scan } from './scan';
import { expect, test } from './shop';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

/** Reads what the screen shows as a phone's camera does. */
async function codeOn(screen: Page | Locator) {
  const wasmBinary = readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm');
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(wasmBinary).buffer } });
  let text = '';
  await expect(async () => {
    const [code] = await readBarcodes(await screen.screenshot());
    text = code.text;
  }).toPass();
  return text;
}

/** What somebody reads there who has nothing but the address. */
async function opens(browser: Browser, address: string, words: Record<'zh-CN' | 'en-GB', RegExp>) {
  for (const [locale, word] of Object.entries(words)) {
    const context = await browser.newContext({ locale, viewport: { width: 390, height: 844 } });
    const phone = await context.newPage();
    await phone.goto(address);
    await expect(phone.locator('body')).toContainText(word);
    const width = await phone.evaluate(() => document.documentElement.scrollWidth);
    expect(width, address).toBeLessThanOrEqual(390);
    await context.close();
  }
}

test('the codes for customers open pages that do what they promise, without a login', async ({
  page,
  browser,
}) => {
  const card = { shopName: '木子会员', logoDocId: 'card-7a1f3d', modelId: -2 };
  update('shop', 11, { cardId: insert('cardTemplate', card, BOSS).id }, BOSS);
  saveParam('unit', 1, 'enable_vip_card', '1', BOSS);
  saveParam('shop', 11, 'electronic_receipts_enabled', '1', BOSS);
  await login(page);
  await button(page, '新增 销售').click();
  await button(page, '选择客户').click();
  const [{ mobile }] = records('sc_user_cust', {}, BOSS);
  await page.getByPlaceholder('搜索姓名、手机号').fill(mobile);
  await page.getByText(mobile).click();
  const [{ barcode }] = records('dres_style_detail', {}, BOSS);
  await scan(page, String(barcode));
  await button(page, '去收款').click();
  await button(page, /^确认收款/).click();
  await expect(page.getByText('请客户扫码领取电子小票')).toBeVisible();
  const ticket = await codeOn(page);
  await opens(browser, ticket, { 'zh-CN': /以后的小票/, 'en-GB': /Get later tickets/ });
  await button(page, '关闭').click();
  await button(page, '分享').click();
  const saved = page.waitForEvent('download');
  await button(page, /^保存到相册/).click();
  await saved;
  await button(page, '完成').click();

  await page.getByRole('tab', { name: '营销' }).click();
  await shown(page, '会员卡').last().click();
  await button(page, '发送会员卡').click();
  await opens(browser, await codeOn(page), { 'zh-CN': /领取会员卡/, 'en-GB': /Get the card/ });
  await button(page, '取消').click();
});
