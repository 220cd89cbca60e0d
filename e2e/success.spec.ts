import type { Page, Request } from '@playwright/test';
import { piecesOf } from '../server/bill/billLines';
import { call } from '../server/call';
import { playServices } from '../server/core/outside';
import { saveParam } from '../server/core/params';
import { records, update } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { printedPapers } from '../server/print/printedPapers';
import { login } from './login';
import { scan } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const emptyBill = (page: Page) =>
  expect(page.getByText('扫描条码或选择货品').filter({ visible: true })).toBeVisible();
const filledBill = (page: Page) =>
  expect(page.getByTestId('due').filter({ visible: true })).not.toHaveText(' ¥0.00');
const shown = (page: Page, billNo: string) =>
  page.getByText(billNo, { exact: true }).filter({ visible: true }).last();
const sales = () => records('sale', { flag: 1, shopId: boss.shopId }, boss);

async function scanShirt(page: Page) {
  const [{ barcode }] = records('dres_style_detail', {}, boss);
  await scan(page, String(barcode));
  await filledBill(page);
}

async function chooseCustomer(page: Page, mobile: string) {
  await button(page, '选择客户').click();
  await page.getByPlaceholder('搜索姓名、手机号').fill(mobile);
  await page.getByText(mobile).click();
}

async function pay(page: Page) {
  // A changed sale that was paid before is only saved.
  await button(page, /^(去收款|下一步)$/).click();
  // On a tablet the largest key is called so, too.
  await button(page, /^(确认收款|保存)/)
    .last()
    .click();
  // A ticket for the customer's phone may lie over the page already, and says the same.
  await expect(button(page, '再开一单').last()).toBeVisible();
}

test('from a paid sale one tap leads to an empty bill, and no way leads back to its payment', async ({
  page,
}) => {
  await login(page);
  await button(page, '新增 销售').click();
  await emptyBill(page);
  const before = sales().length;

  await scanShirt(page);
  await pay(page);
  const [{ billNo }] = sales().slice(-1);
  await expect(shown(page, billNo)).toBeVisible();
  await button(page, '打印').click();
  await expect.poll(() => printedPapers()[0]?.markup).toContain(billNo);
  await button(page, '再开一单').click();
  await emptyBill(page);

  // The browser's Back is the device's back button.
  await scanShirt(page);
  await pay(page);
  await page.goBack();
  await emptyBill(page);

  await scanShirt(page);
  await pay(page);
  await button(page, '完成').click();
  await expect(button(page, '新增 销售')).toBeVisible();
  expect(sales()).toHaveLength(before + 3);
});

test('what is scanned after a sale begins the next one', async ({ page }) => {
  await login(page);
  await button(page, '新增 销售').click();
  await emptyBill(page);
  const codes = records('dres_style_detail', {}, boss).map(({ barcode }) => String(barcode));
  await scanShirt(page);
  await pay(page);
  const before = sales().length;
  await scan(page, codes[1], codes[2]);
  await filledBill(page);
  await expect(page.getByText('销售成功').filter({ visible: true })).toHaveCount(0);
  await pay(page);
  const last = sales().slice(-1)[0];
  expect(sales()).toHaveLength(before + 1);
  expect(piecesOf(last.id).map(({ num }) => num)).toEqual([1, 1]);
  // A receipt is looked at, and begins nothing.
  await scan(page, last.billNo);
  await expect(page.getByText('销售单详情').filter({ visible: true }).first()).toBeVisible();
});

test('that a piece came too late for a sale stays to be read while the next one begins', async ({
  page,
}) => {
  await login(page);
  await button(page, '新增 销售').click();
  await emptyBill(page);
  const [, late, next] = records('dres_style_detail', {}, boss).map(({ barcode }) => `${barcode}`);
  const refusal = page.getByText(/^正在保存，这件没有加入/);
  await scanShirt(page);
  await page.route('**/api.do*', async (route) => {
    if (route.request().postData()?.includes('vx-rofa-saveBill')) {
      await scan(page, late);
      await refusal.waitFor();
    }
    await route.continue();
  });
  await pay(page);
  await scan(page, next);
  await filledBill(page);
  await expect(refusal).toBeVisible();
});

// A customer's phone opens no ticket of a shop that only its own computer reaches: he gets paper.
test.describe('in a shop that phones reach', () => {
  test.use({ isOpen: true });

  test('a suspended bill is taken up, paid and done; offers and tickets hold nobody up', async ({
    page,
  }) => {
    playServices('sms');
    const [{ mobile }] = records('sc_user_cust', {}, boss);
    saveParam('unit', 1, 'rofa_sales_pend_bill_notify', '1', boss);
    saveParam('shop', 11, 'electronic_receipts_enabled', '1', boss);
    const [{ id: smsAccountId }] = records('smsAccount', {}, boss);
    update('smsAccount', smsAccountId, { balance: 0, gift: 100 }, boss);
    await login(page);
    await button(page, '新增 销售').click();
    await emptyBill(page);
    await chooseCustomer(page, mobile);
    await scanShirt(page);
    await button(page, '挂单').click();
    await emptyBill(page);

    await chooseCustomer(page, mobile);
    await button(page, '去解挂').click();
    await page.getByText(/^GD\d+/).click();
    await filledBill(page);
    await pay(page);
    await button(page, '立即领取').click();
    await expect.poll(() => records('smsAccount', {}, boss)[0]).toMatchObject({ balance: 100 });
    await button(page, '再开一单').click();
    await emptyBill(page);

    await chooseCustomer(page, mobile);
    await scanShirt(page);
    await pay(page);
    const ticket = page.getByText('请客户扫码领取电子小票');
    await expect(ticket).toBeVisible();
    // Whoever scans has the next customer before him.
    await scanShirt(page);
    await expect(ticket).toHaveCount(0);

    // The market offers something when the next bill is begun already, and nothing opens above it.
    update('smsAccount', smsAccountId, { gift: 50 }, boss);
    let answer = () => {};
    const isNextBill = new Promise<void>((resolve) => {
      answer = resolve;
    });
    const isOffer = (request: Request) => `${request.postData()}`.includes('billRemind');
    await page.route('**/api.do', async (route) => {
      if (isOffer(route.request())) await isNextBill;
      await route.continue();
    });
    const offered = page.waitForResponse((response) => isOffer(response.request()));
    await chooseCustomer(page, mobile);
    await scanShirt(page);
    await pay(page);
    await button(page, '再开一单').last().click();
    await scanShirt(page);
    answer();
    await offered;
    await pay(page);
  });
});

test('a changed sale is saved once, and the next bill is a new one', async ({ page, isMobile }) => {
  const [{ id, billNo }] = sales().slice(-1);
  const [{ account: mobile, password }] = demoLogins;
  const { data } = call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password, unitId: 1 });
  const query = { gallery: 'editSale', billId: String(id), user: JSON.stringify(data) };
  const before = sales().length;
  await page.goto(`/?${new URLSearchParams(query)}`);
  // The way back leads to where the changed one was opened.
  for (const next of ['返回', '再开一单']) {
    await button(page, '修改销售单').click();
    await filledBill(page);
    await pay(page);
    await expect(shown(page, billNo)).toBeVisible();
    await button(page, next).click();
  }
  // Nobody has scanned anything: the next one begins with the list of goods, which a tablet has beside it.
  await expect(page.getByPlaceholder('名称/款号/拼音')).toBeVisible();
  if (isMobile) await page.goBack();
  await emptyBill(page);
  expect(sales()).toHaveLength(before);

  await scanShirt(page);
  await pay(page);
  expect(sales()).toHaveLength(before + 1);
  await button(page, '完成').click();
  await expect(button(page, '修改销售单')).toBeVisible();
});
