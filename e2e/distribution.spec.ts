import type { Page } from '@playwright/test';
import { callAs } from '../server/call';
import { sendingForm } from '../server/chain/sendingForm';
import { asUpstream, buyerAt, upstreamsOf } from '../server/chain/upstreams';
import { total } from '../server/core/records/ledger';
import { records } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { BillRecordType } from '../src/bill/BillRecordType';
import { login } from './login';
import { scanFirst } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });

async function openDeliveries(page: Page) {
  await button(page, '快捷功能').click();
  await text(page, '待办').click();
  await text(page, /^铺货待入库/).click();
}

/** The one purchase of so many pieces of the head office. */
const purchaseOf = (totalNum: number) =>
  records('purchase', { flag: 1, totalNum, srcType: BillRecordType.AgentBill }, boss)[0];

test('a delivery is priced, half paid from the bank, and its pieces ring up at once', async ({
  page,
}) => {
  await login(page);
  await openDeliveries(page);
  await text(page, '¥4,416.00').click();
  await text(page, /^零售价 --/)
    .first()
    .click();
  await page.getByRole('textbox', { name: '零售价' }).fill('299');
  await button(page, '确定').click();
  await button(page, '去入库').last().click();
  await button(page, '去付款').click();
  await text(page, '银行卡').click();
  await page.getByRole('textbox', { name: '银行卡' }).fill('2208');
  await page.getByRole('textbox', { name: '银行卡' }).blur();
  await button(page, '付款 ¥2208, 欠款 ¥2208').click();
  await expect(text(page, '入库完成')).toBeVisible();

  const purchase = purchaseOf(40);
  expect(purchase).toMatchObject({ totalMoney: 4416, payMoney: 2208 });
  expect(total('balance', purchase.compId)).toBe(-2208);
  const [made] = records('dres_style', { stdprice1: 299, suppId: purchase.compId }, boss);
  const [{ barcode }] = records('dres_style_detail', { tenantSpuId: made.id }, boss);
  await page.reload();
  await button(page, '新增 销售').click();
  await scanFirst(page, barcode);
  await expect(page.getByTestId('bill-line').filter({ visible: true })).toHaveCount(1);
});

test('who may not see costs accepts what the head office has changed, and meets no price', async ({
  page,
}) => {
  const { password } = demoLogins[0];
  await login(page, { account: '13800000009', password });
  await openDeliveries(page);
  await text(page, '对方已修改').click();
  await expect(text(page, '3件')).not.toHaveCount(0);
  await button(page, '继续入库').click();
  await button(page, '去入库').last().click();
  await expect(button(page, '保存')).toBeVisible();
  await expect(text(page, /¥\d/)).toHaveCount(0);
  await button(page, '保存').click();
  await expect(text(page, '入库完成')).toBeVisible();
  expect(purchaseOf(24)).toMatchObject({ totalMoney: 2064, payMoney: 1376 });
});

test('a piece of a wholesaler’s delivery is missing: it is neither in stock nor paid', async ({
  page,
}) => {
  const [link] = upstreamsOf(boss, 'link');
  const there = asUpstream(link, boss);
  const [sku] = records('dres_style_detail', { flag: 1 }, there);
  const { main, ...form } = sendingForm([[sku as never, 7]], buyerAt(link, boss), there);
  callAs(there, 'vx-rofa-saveBill', { ...form, main });
  await login(page);
  await openDeliveries(page);
  await text(page, /批发商.*待入库/).click();
  await text(page, '7件').first().click();
  const field = page.getByRole('textbox', { name: /数量$/ }).filter({ visible: true });
  await field.fill('6');
  await button(page, '去入库').last().click();
  await button(page, '保存').click();
  await expect(text(page, '入库完成')).toBeVisible();
  const [purchase] = records('purchase', { compId: link.suppId, totalNum: 6 }, boss);
  expect(purchase.totalMoney).toBe((main.totalMoney / 7) * 6);
});
