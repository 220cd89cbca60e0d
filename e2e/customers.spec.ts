import { devices, type Page } from '@playwright/test';
import { sentCode } from '../server/core/people/smsCodes';
import { records } from '../server/core/records/record';
import { memberCardAddress } from '../server/customer/memberCards';
import { ticketLink } from '../server/sale/tickets';
import { logIn } from '../server/testShop';
import { login } from './login';
import { placeOf } from './placeOf';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name, exact: true }).filter({ visible: true });

test('a new supplier stands in the list with his balance', async ({ page }) => {
  await login(page);
  await text(page, '客户').first().click();
  await page.getByRole('tab', { name: '供应商' }).click();
  await text(page, '新增').click();
  await field(page, '名称').fill('南风制衣');
  await field(page, '期初余额').fill('500');
  await text(page, '预付款').click();
  await text(page, '保存').click();
  await expect(text(page, '南风制衣')).toBeVisible();
  await expect(text(page, '预付款 ¥500.00')).toBeVisible();
  await text(page, '南风制衣').click();
  await expect(text(page, '供应商详情')).toBeVisible();
  await expect(text(page, '预付款 ¥500.00').last()).toBeVisible();
});

test('those who haven’t bought for long go out of use together, and no bill offers them', async ({
  page,
}) => {
  await login(page);
  await text(page, '客户').first().click();
  const names = page.getByText(/^1\d{10}$/).filter({ visible: true });
  const mobile = await names.first().textContent();
  await button(page, '筛选').click();
  await text(page, '未消费过').click();
  await text(page, '确定').last().click();
  await expect(names.first()).not.toHaveText(String(mobile));
  const gone = String(await names.first().textContent());

  await text(page, '批量').click();
  await text(page, '批量操作').click();
  await button(page, '确定').click();
  await text(page, '批量停用').click();
  await button(page, '确定').click();
  await expect(text(page, '暂无数据')).toBeVisible();
  await button(page, '返回').last().click();

  await button(page, '新增 销售').click();
  await button(page, '选择客户').click();
  const search = page.getByPlaceholder('搜索姓名、手机号、备注');
  await search.fill(String(mobile));
  await expect(text(page, String(mobile))).toBeVisible();
  await search.fill(gone);
  await expect(text(page, String(mobile))).toHaveCount(0);
  await expect(text(page, gone)).toHaveCount(0);
});

test('a customer added within a sale lands on the bill, once his number is his own', async ({
  page,
}) => {
  await login(page);
  await button(page, '新增 销售').click();
  await button(page, '选择客户').click();
  const known = await page
    .getByText(/^1\d{10}$/)
    .filter({ visible: true })
    .first()
    .textContent();
  await text(page, '新增').click();
  await field(page, '名称').fill('林小满');
  await field(page, '手机号').fill(String(known));
  await expect(page.getByText(/已存在|已被/)).toBeVisible();
  await field(page, '手机号').fill('13712345678');
  await expect(page.getByText(/已存在|已被/)).toHaveCount(0);
  await text(page, '保存').click();
  await expect(page.getByText('林小满').filter({ visible: true })).toBeVisible();
  await expect(button(page, '选择货品')).toBeVisible();
});

test('who was stopped and comes back is named as soon as her number is typed, and lands on the bill', async ({
  page,
}) => {
  const { ask } = logIn();
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '安小娜', mobile: '13711112288' });
  ask('vx-mdm-user-cust-disable', { id });
  await login(page);
  await button(page, '新增 销售').click();
  await button(page, '选择客户').click();
  await page.getByPlaceholder('搜索姓名、手机号、备注').fill('13711112288');
  await text(page, '新增').click();
  await expect(field(page, '手机号')).toHaveValue('13711112288');
  await expect(page.getByTestId('message')).toHaveText('“安小娜”已停用，是否恢复使用？');
  await button(page, '启用').click();
  await expect(text(page, '安小娜')).toBeVisible();
  await expect(button(page, '选择货品')).toBeVisible();
});

test('a new customer is found and changed, and his log tells who changed what', async ({
  page,
}) => {
  await login(page);
  await text(page, '客户').first().click();
  const search = page.getByPlaceholder('搜索名称、手机号');
  await search.waitFor();
  await text(page, '新增').click();
  await field(page, '名称').fill('许小满');
  await field(page, '手机号').fill('13712349876');
  await field(page, '折扣').fill('85');
  await text(page, '保存').click();
  await search.fill('13712349876');
  await text(page, '许小满').click();
  await text(page, '客户资料').click();
  await text(page, '编辑').click();
  await expect(field(page, '折扣')).toHaveValue('85');
  await field(page, '折扣').fill('80');
  // Nothing keeps a change of a saved record: the browser asks before it closes or loads anew.
  const question = page.waitForEvent('dialog');
  await page.close({ runBeforeUnload: true });
  await (await question).dismiss();
  await text(page, '保存').click();
  await expect(page.getByText('80%').filter({ visible: true })).toBeVisible();
  await text(page, '更多').click();
  await text(page, '变更记录').click();
  await expect(page.getByText(/85%.*80%/).filter({ visible: true })).toBeVisible();
});

test('a regular who has taken the card on her phone is one customer once her number is noted', async ({
  page,
  browser,
}) => {
  const { ask } = logIn();
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '安小娜' });
  ask('vx-mdm-saveScoreChange', { traderId: id, score: 500 });
  const mobile = '13711112299';
  const phone = await browser.newPage(devices['Pixel 7']);
  await phone.goto(memberCardAddress(11));
  await phone.getByLabel('手机号').fill(mobile);
  await phone.getByRole('button').click();
  await phone.getByLabel('验证码').fill(String(sentCode(mobile, 'card')));
  await phone.getByRole('button').first().click();
  await expect(phone.getByText('积分', { exact: true }).locator('..')).toHaveText('积分0');

  await login(page);
  await text(page, '客户').first().click();
  await page.getByPlaceholder('搜索名称、手机号').fill('安小娜');
  await text(page, '安小娜').click();
  await text(page, '客户资料').click();
  await text(page, '编辑').click();
  await field(page, '手机号').fill(mobile);
  await text(page, '保存').click();
  await expect(page.getByText(/两份资料将合并/)).toBeVisible();
  await button(page, '继续').click();
  await expect(text(page, '编辑')).toBeVisible();
  await phone.reload();
  await expect(phone.getByText('积分', { exact: true }).locator('..')).toHaveText('积分500');
  await phone.close();
});

test('on a tablet, which keeps nothing of him, a customer reads all his tickets with one code', async ({
  browser,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const sold = records('sale', { flag: 1 }, boss).findLast(({ compId }) => compId);
  const [{ mobile }] = records('sc_user_cust', { id: sold?.compId }, boss);
  const tablet = await browser.newPage(devices['iPad Pro 11']);
  await tablet.goto(ticketLink('sale', Number(sold?.id)));
  await tablet.getByLabel('手机号').fill(mobile);
  await button(tablet, '查看我的小票').click();
  await tablet.getByLabel('验证码').fill(String(sentCode(mobile, 'ticket')));
  await button(tablet, '查看我的小票').click();
  const opened = tablet.waitForEvent('popup');
  await tablet.getByRole('link').first().click();
  await expect(text(await opened, '保存图片')).toBeVisible();
  await expect(text(tablet, '我的小票')).toBeVisible();
  await tablet.context().close();
});

test('a tap on a customer’s chart tells what stands there', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const sale = records('sale', { flag: 1 }, boss).findLast(({ compId }) => compId);
  const [{ userName, mobile }] = records('sc_user_cust', { id: sale?.compId }, boss);
  await login(page);
  await page.getByText('客户', { exact: true }).filter({ visible: true }).first().click();
  await page.getByPlaceholder('搜索名称、手机号').fill(mobile);
  await page.keyboard.press('Enter');
  await page.getByText(userName, { exact: true }).filter({ visible: true }).first().click();
  await page.getByRole('tab', { name: '客户画像' }).click();
  const month = page
    .locator('svg text')
    .filter({ hasText: /^\d\d-\d\d$/ })
    .last();
  await month.scrollIntoViewIfNeeded();
  const { x, y, width } = await placeOf(month);
  await page.mouse.click(x + width / 2, y - 20);
  await expect(page.getByText(/^\d\d-\d\d \d/)).toBeVisible();
});
