import type { Browser, Page } from '@playwright/test';
import { saveParam } from '../server/core/params';
import { insert, records, update } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { logIn } from '../server/testShop';
import { codeOn } from './cameraOfPhone';
import { fillLogin, login, openLogin } from './login';
import { scanFirst } from './scan';
import { expect, test } from './shop';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

/** What somebody reads there who has nothing but the address. */
async function opens(browser: Browser, address: string, words: Record<'zh-CN' | 'en-GB', RegExp>) {
  for (const [locale, word] of Object.entries(words)) {
    const screen = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true };
    const context = await browser.newContext({ locale, ...screen });
    const phone = await context.newPage();
    await phone.goto(address);
    await expect(phone.locator('body')).toContainText(word);
    const width = await phone.evaluate(() => document.documentElement.scrollWidth);
    expect(width, address).toBeLessThanOrEqual(390);
    await context.close();
  }
}

// A customer's phone opens no ticket of a shop that only its own computer reaches: he gets paper.
test.describe('in a shop that phones reach', () => {
  test.use({ isOpen: true });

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
    await scanFirst(page, String(barcode));
    await button(page, '去收款').click();
    await button(page, /^确认收款/).click();
    await expect(page.getByText('请客户扫码领取电子小票')).toBeVisible();
    const ticket = await codeOn(page);
    await opens(browser, ticket, { 'zh-CN': /以后的小票/, 'en-GB': /Get later receipts/ });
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

    await button(page, '返回').click();
    await button(page, '优惠券').click();
    await button(page, '分享').first().click();
    await opens(browser, await codeOn(page), {
      'zh-CN': /满199减20.*手机号.*领取/s,
      'en-GB': /20 off.*Mobile number.*Get it/s,
    });
  });
});

test('whatever else the shop hands out opens on any phone, in the reader’s language', async ({
  browser,
  baseURL,
}) => {
  const { ask } = logIn();
  const [style] = records('dres_style', { flag: 1 }, BOSS).filter(({ docId }) => docId);
  const [purchase] = records('purchase', { flag: 1 }, BOSS).slice(-1);
  const links: [address: string, zh: RegExp, en: RegExp][] = [
    [ask('vx-mdm-attendance-code').val, /您的姓名/, /Your name/],
    [ask('vx-amkt-loadVipShopUrl').val, /尚未开通/, /isn't open yet/],
    ['/web/service', /没有客服人员.*“帮助中心”。\s*$/, /Nobody answers here\..* are done\.\s*$/],
    [
      ask('vx-rofa-loadSharePurchaseBillInfo', { id: purchase.id }).url,
      /供应商：锦绣服饰批发.*合计/s,
      /Supplier: 锦绣服饰批发.*Total/s,
    ],
    [
      ask('vx-omc-aiFitting-seller-genShareId', { tenantSpuIds: String(style.id) }).shareUrl,
      /为您挑选的货品/,
      /Chosen for you/,
    ],
  ];
  for (const [path, zh, en] of links) {
    await opens(browser, baseURL + path, { 'zh-CN': zh, 'en-GB': en });
  }
});

test('the owner of another business scans a connect code with his phone, and is asked after the login', async ({
  page,
  browser,
  baseURL,
}) => {
  await login(page);
  await button(page, '店铺菜单').click();
  await shown(page, '连锁').click();
  await shown(page, '木子连锁总部').click();
  await shown(page, '连锁门店').click();
  await button(page, '连接码').click();
  const phone = await (await browser.newContext({ baseURL })).newPage();
  await openLogin(phone, await codeOn(page));
  await button(phone, '密码登录').click();
  await fillLogin(phone, { ...demoLogins[0], account: '13800000012' });
  await expect(phone.getByText(/木子连锁总部/).filter({ visible: true })).toBeVisible();
});
