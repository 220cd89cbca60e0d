import type { Page, Response } from '@playwright/test';
import { playServices } from '../server/core/outside';
import { saveParam } from '../server/core/params';
import { type Counted, post, total } from '../server/core/records/ledger';
import { dateText, insert, type Rec, records, saveSetting } from '../server/core/records/record';
import { testControl } from '../server/core/testControl';
import { demoLogins } from '../server/demo/seed';
import { PayMode } from '../src/bill/StoredPayRules';
import { codeSentTo } from './codeSentTo';
import { login } from './login';
import { salesOfToday } from './salesOfToday';
import { scanFirst } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const SAVE = 'vx-rofa-saveBill';
const FIND = 'vx-rofa-findSavedBill';
const LAUNCH = 'vx-rofa-salesbill-launchMisOnlinePay';
const ACCOUNTS = ['现金', '微信', '支付宝', '扫码收款'];
const OF_CUSTOMER = ['stored', 'gift', 'balance', 'score'] as const;

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name, exact: true }).filter({ visible: true });
const toggle = (page: Page, name: string) =>
  page.getByRole('switch', { name }).filter({ visible: true });

const accountId = (name: string) => records('account', { name, shopId: 11 }, boss)[0].id;
const customer = () => records('sc_user_cust', {}, boss)[0];

/** Two sizes of a shirt for 69.00 each: the bill comes to 138.00. */
const shirts = () => records('dres_style_detail', {}, boss).slice(0, 2);

let endowments = 0;

/** Gives the customer exactly so much. */
function endow(funds: Partial<Record<Counted, number>>) {
  endowments += 1;
  const a = customer().id;
  const flows = Object.entries(funds) as [Counted, number][];
  post(
    -endowments,
    dateText(),
    flows.map(([what, num]) => ({ what, a, num: num - total(what, a) })),
  );
}

/** What the server has booked so far. */
function books(): Record<string, number> {
  const stock = ({ tenantSpuId, colorId, sizeId }: Rec) =>
    total('stock', 11, tenantSpuId, colorId, sizeId);
  return Object.fromEntries([
    ['bills', records('sale', { flag: 1 }, boss).length],
    ['stock', shirts().reduce((sum, shirt) => sum + stock(shirt), 0)],
    ...ACCOUNTS.map((name) => [name, total('account', accountId(name))]),
    ...OF_CUSTOMER.map((what) => [what, total(what, customer().id)]),
  ]);
}

/** What changed; what stayed isn't named. */
function changes(before: Record<string, number>) {
  const changed = Object.entries(books()).map(([name, num]) => [
    name,
    Math.round((num - before[name]) * 100) / 100,
  ]);
  return Object.fromEntries(changed.filter(([, num]) => num));
}

async function scanShirts(page: Page) {
  await scanFirst(page, ...shirts().map(({ barcode }) => String(barcode)));
  await expect(page.getByTestId('due').filter({ visible: true })).toContainText('138.00');
}

async function goPaying(page: Page) {
  await button(page, '去收款').click();
  await expect(page.getByTestId('totalSum')).toHaveText('¥138.00');
}

const confirm = (page: Page) => button(page, /^确认收款/).click();

const nextBill = (page: Page) => button(page, '再开一单').click();

/** Until the till has heard of it, it goes by what held before. */
async function allowDebts(page: Page, val: '0' | '1') {
  const code = 'sales_bill_allow_balance';
  const isAsked = (reply: Response) => `${reply.request().postData()}`.includes(code);
  const answer = page.waitForResponse(isAsked);
  saveParam('unit', 1, code, val, boss);
  await (await answer).finished();
}

async function chooseCustomer(page: Page) {
  const { userName, mobile } = customer();
  await button(page, '选择客户').click();
  await page.getByPlaceholder('搜索姓名、手机号、备注').fill(mobile);
  await page.getByText(userName, { exact: true }).click();
}

test.beforeEach(({ server }) => {
  expect(server.port).toBeGreaterThan(0);
  // Nobody has a discount of his own.
  saveParam('shop', 11, 'sales_discount_mode', '3', boss);
  saveParam('unit', 1, 'sales_discount_mode', '3', boss);
});

test('cash with change, three accounts, and a save whose answer is lost', async ({ page }) => {
  await login(page);
  const soldBefore = salesOfToday().totalMoney;
  await button(page, '新增 销售').click();

  let before = books();
  await scanShirts(page);
  await goPaying(page);
  // Whoever taps beside the last digit means the amount.
  const { width = 0, height = 0 } = (await field(page, '现金').boundingBox()) ?? {};
  await field(page, '现金').click({ position: { x: width - 2, y: height / 2 } });
  await expect(field(page, '现金')).toBeFocused();
  await button(page, '找零').click();
  await field(page, '实收现金').fill('200');
  await expect(page.getByTestId('change')).toHaveText('¥62.00');
  await button(page, '完成收款').click();
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 现金: 138 });

  before = books();
  await scanShirts(page);
  await goPaying(page);
  await field(page, '现金').fill('50');
  await field(page, '微信').fill('40');
  await expect(page.getByTestId('openBalance')).toHaveText('还差 ¥48.00');
  await field(page, '支付宝').fill('48');
  await expect(page.getByTestId('openBalance')).toBeHidden();
  await confirm(page);
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 现金: 50, 微信: 40, 支付宝: 48 });

  before = books();
  await scanShirts(page);
  await goPaying(page);
  await page.getByText('微信', { exact: true }).filter({ visible: true }).click();
  await page.context().setOffline(true);
  await confirm(page);
  await expect(page.getByText('单据未保存')).toBeVisible();
  await button(page, '确定').click();
  await page.context().setOffline(false);
  testControl.set(SAVE, { drop: 'after' });
  await confirm(page);
  await expect(page.getByText('保存结果未知')).toBeVisible();
  testControl.set(SAVE);
  await button(page, '再次确认').last().click();
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 微信: 138 });
  await button(page, '返回').click();
  const sold = (soldBefore + 3 * 138).toLocaleString('en-US');
  await expect(page.getByText(`${sold} 元`, { exact: true })).toBeVisible();
});

test('who reloads a sale without an answer picks nothing for the next customer onto it', async ({
  page,
}) => {
  await login(page);
  await button(page, '新增 销售').click();
  const before = books();
  await scanShirts(page);
  await goPaying(page);
  testControl.set(SAVE, { drop: 'after' });
  testControl.set(FIND, { drop: 'before' });
  await confirm(page);
  await expect(page.getByText('保存结果未知')).toBeVisible();
  testControl.set(SAVE);
  await page.reload();
  await button(page, '新增 销售').click();
  await expect(page.getByText(/^未完成：销售/)).toBeVisible();
  await button(page, '选择货品').click();
  await expect(page.getByPlaceholder('名称/款号/拼音').filter({ visible: true })).toBeVisible();
  testControl.set(FIND);
  await nextBill(page);
  await expect(page.getByText(/^未完成/)).toBeHidden();
  await expect(page.getByTestId('due').filter({ visible: true })).toBeHidden();
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 现金: 138 });
});

test('debts, stored money with its code, points and coupons', async ({ page }) => {
  const { id, mobile } = customer();
  endow({ stored: 0, gift: 0, balance: 0, score: 0 });
  await login(page);
  await button(page, '新增 销售').click();

  let before = books();
  await chooseCustomer(page);
  await scanShirts(page);
  await goPaying(page);
  await button(page, '不收款').click();
  await expect(page.getByTestId('openBalance')).toHaveText('还差 ¥138.00');
  await allowDebts(page, '0');
  await button(page, '确认欠款 ¥138.00').click();
  await expect(page.getByText('不允许欠款，请收齐款项')).toBeVisible();
  await button(page, '确定').click();
  expect(changes(before)).toEqual({});
  await allowDebts(page, '1');
  await button(page, '确认欠款 ¥138.00').click();
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, balance: -138, score: 138 });

  endow({ stored: 100, balance: 0, score: 5000 });
  saveParam('shop', 11, 'sales_pay_stored_value_need_verify', '1', boss);
  await page.reload();
  await button(page, '新增 销售').click();
  before = books();
  await chooseCustomer(page);
  await scanShirts(page);
  await goPaying(page);
  await page.getByText('储值支付', { exact: true }).filter({ visible: true }).click();
  await confirm(page);
  await expect(page.getByText('储值支付:¥100.00')).toBeVisible();
  const code = Number(await codeSentTo(mobile, 'pay'));
  const wrong = String((code + 1) % 10_000).padStart(4, '0');
  await field(page, '储值支付验证码').fill(wrong);
  await expect(page.getByText('验证码错误')).toBeVisible();
  testControl.set(SAVE, { drop: 'after' });
  await field(page, '储值支付验证码').fill(await codeSentTo(mobile, 'pay'));
  await expect(page.getByText('保存结果未知')).toBeVisible();
  testControl.set(SAVE);
  await button(page, '再次确认').last().click();
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, stored: -100, 现金: 38, score: 138 });

  endow({ score: 5000 });
  before = books();
  await chooseCustomer(page);
  await scanShirts(page);
  await goPaying(page);
  await toggle(page, '积分抵扣').click();
  await expect(page.getByTestId('totalSum')).toHaveText('¥88.00');
  await confirm(page);
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 现金: 88, score: 88 - 5000 });

  const coupon = insert('coupon', { execDto: { execType: 2, execNum: 15 }, spuRange: 1 }, boss);
  insert('custCoupon', { custId: id, coupId: coupon.id, effectiveDate: '2020-01-01' }, boss);
  before = books();
  await chooseCustomer(page);
  await scanShirts(page);
  await button(page, '选择优惠券').click();
  await page.getByRole('checkbox', { name: /减15元/ }).click();
  await button(page, '确定').click();
  await expect(page.getByTestId('due').filter({ visible: true })).toContainText('123.00');
  await button(page, '去收款').click();
  await confirm(page);
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 现金: 123, score: 123 });
});

test('an online payment that succeeds, one that is given up, and one whose answer is lost', async ({
  page,
}) => {
  await login(page);
  await button(page, '新增 销售').click();

  async function saveForScan() {
    await scanShirts(page);
    await goPaying(page);
    await page.getByText('扫码收款', { exact: true }).filter({ visible: true }).click();
    await confirm(page);
    await expect(page.getByText('请用扫码枪扫描顾客的付款码')).toBeVisible();
  }

  async function typeCode(code: string) {
    await button(page, '输入付款码').click();
    await page.getByPlaceholder('付款码数字').fill(code);
    await button(page, '确定').click();
  }

  let before = books();
  await saveForScan();
  expect(changes(before)).toEqual({ bills: 1 });
  await typeCode('134567890123456781');
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 扫码收款: 138 });

  // Nobody pays with a code that ends in 9.
  before = books();
  await saveForScan();
  await typeCode('134567890123456789');
  await expect(page.getByText('等待顾客付款')).toBeVisible();
  await button(page, '返回').last().click();
  await expect(page.getByText('支付未完成，确认返回？')).toBeVisible();
  await button(page, '返回').last().click();
  await expect(page.getByText(/已保存，扫码收款¥138.00未到账/)).toBeVisible();
  expect(changes(before)).toEqual({ bills: 1 });
  await button(page, '退回收银').click();
  await expect(page.getByTestId('due').filter({ visible: true })).toContainText('138.00');
  expect(changes(before)).toEqual({});
  await goPaying(page);
  await field(page, '现金').fill('200');
  await expect(page.getByTestId('openBalance')).toHaveText('找零 ¥62.00');
  await button(page, '确认收款 ¥138.00').click();
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 现金: 138 });

  before = books();
  await saveForScan();
  testControl.set(LAUNCH, { drop: 'after' });
  await typeCode('134567890123456781');
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 扫码收款: 138 });
});

test('scan pay that closes behind a covered page, and accounts that nobody can tell at first', async ({
  page,
}) => {
  insert('grouponCoupon', { code: '8801', title: '团购券', dealMarketPrice: 88, count: 1 }, boss);
  await login(page);
  await button(page, '新增 销售').click();
  const before = books();
  await scanShirts(page);

  const parameters = 'vx-config-param-getParamVals';
  testControl.set(parameters, { drop: 'before' });
  await button(page, '去收款').click();
  await expect(page.getByText('暂时无法获取账户，请检查网络后重试')).toBeVisible();
  await expect(button(page, /^确认收款/)).toBeHidden();
  testControl.set(parameters);
  await button(page, '重新加载').click();

  await page.getByText('扫码收款', { exact: true }).filter({ visible: true }).click();
  await expect(field(page, '扫码收款')).toHaveValue('138');
  await button(page, /^团购券核销/).click();
  saveParam('tenant', 9001, 'rofa_close_scan_pay', '1', boss);
  await field(page, '券码').fill('8801');
  await button(page, '查询').click();
  await expect(page.getByText('¥88.00')).toBeVisible();
  await button(page, '确定').click();
  await expect(page.getByText('扫码收款暂不可用，请使用其他账户收款')).toBeVisible();
  await button(page, '知道了').click();
  await expect(field(page, '扫码收款')).not.toBeEditable();
  await expect(field(page, '现金')).toHaveValue('50');
  // The network goes with the last answer.
  const saved = page.waitForResponse((reply) => `${reply.request().postData()}`.includes(SAVE));
  await confirm(page);
  await saved;
  await page.context().setOffline(true);
  await nextBill(page);
  expect(changes(before)).toEqual({ bills: 1, stock: -2, 现金: 50 });
});

test('who may see neither numbers nor balances finds a customer by his number and takes his money', async ({
  page,
}) => {
  playServices('sms');
  endow({ stored: 4321, balance: 0 });
  saveParam('shop', 11, 'sales_pay_stored_value_need_verify', '1', boss);
  const { userName, mobile } = customer();
  const before = books();
  await login(page, { ...demoLogins[0], account: '13800000005' });
  await button(page, '新增 销售').click();
  await button(page, '选择客户').click();
  await page.getByPlaceholder('搜索姓名、手机号、备注').fill(mobile);
  await page.getByText(userName, { exact: true }).last().click();
  await scanShirts(page);
  await goPaying(page);
  await page.getByText('储值支付', { exact: true }).filter({ visible: true }).click();
  await expect(page.getByText(/4,?321/)).toHaveCount(0);
  await confirm(page);
  await expect(page.getByText(`***${mobile.slice(-4)}`).last()).toBeVisible();
  await expect(page.getByText(mobile)).toHaveCount(0);
  await field(page, '储值支付验证码').fill(await codeSentTo(mobile, 'pay'));
  await nextBill(page);
  expect(changes(before)).toMatchObject({ bills: 1, stock: -2, stored: -138 });
});

test('real keys type an amount over the old one, in the middle of it and with a comma', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await login(page);
  await button(page, '新增 销售').click();
  await scanShirts(page);
  await button(page, '去收款').click();
  const cash = field(page, '现金');
  await expect(cash).toHaveValue('138');

  // All at once, as it is pasted. It begins with the old amount, which it replaces.
  await page.keyboard.insertText('1380');
  await expect(page.getByTestId('openBalance')).toHaveText('找零 ¥1,242.00');
  await cash.fill('138');
  await button(page, '现金').click();

  // The sign belongs to no number, and the old amount stays selected.
  await page.keyboard.type('¥12,50');
  await expect(button(page, '欠款 ¥125.50')).toBeVisible();
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.type('x3');
  await expect(cash).toHaveValue('12,530');
  await expect(page.getByTestId('openBalance')).toHaveText('找零 ¥12,392.00');
  // By now the comma stands between thousands, and goes with the digit.
  await page.keyboard.press('Backspace');
  await expect(cash).toHaveValue('1250');

  await cash.fill('138');
  await page.getByText('微信', { exact: true }).filter({ visible: true }).click();
  await expect(field(page, '微信')).toHaveValue('138');
  await page.keyboard.type(',5');
  await expect(button(page, '欠款 ¥137.50')).toBeVisible();
});

test('a tap on an empty amount brings all of it there, and a part that is typed leaves the rest open', async ({
  page,
}) => {
  await login(page);
  await button(page, '新增 销售').click();
  await scanShirts(page);
  await button(page, '去收款').click();
  await expect(field(page, '现金')).toHaveValue('138');
  await field(page, '微信').click({ force: true });
  await expect(field(page, '微信')).toHaveValue('138');
  await expect(field(page, '现金')).toHaveValue('');
  await page.keyboard.type('38');
  await expect(field(page, '微信')).toHaveValue('38');
  await expect(page.getByTestId('openBalance')).toHaveText('还差 ¥100.00');
  await expect(button(page, '欠款 ¥100.00')).toBeVisible();
  await field(page, '现金').click({ force: true });
  await expect(field(page, '现金')).toHaveValue('100');
});

for (const [device, width, height] of [
  ['a phone', 390, 844],
  ['a tablet', 1180, 820],
] as const) {
  test(`a tap on each sum that could pay lets it pay, on ${device}`, async ({ page }) => {
    endow({ stored: 60, gift: 20, balance: 0, score: 5000 });
    saveSetting('rechargePayMode')({ payMode: PayMode.SeparatePay }, boss);
    await page.setViewportSize({ width, height });
    await login(page);
    await button(page, '新增 销售').click();
    await chooseCustomer(page);
    await scanShirts(page);
    const sums = page
      .getByPlaceholder(/可用/)
      .or(page.getByText(/可用|可抵|最多/))
      .filter({ visible: true });
    const open = async () => {
      await goPaying(page);
      await expect(field(page, '现金')).toHaveValue('138');
      // On a tablet they stand behind their button.
      if (await button(page, '积分').count()) await button(page, '积分').click();
      await sums.first().waitFor();
    };
    await open();
    const named = await sums.count();
    expect(named).toBeGreaterThan(1);
    for (let index = 0; index < named; index += 1) {
      // Whatever lies over it has the tap.
      await sums.nth(index).tap({ force: true });
      if (await button(page, '确定').count()) await button(page, '确定').last().click();
      await expect(field(page, '现金')).not.toHaveValue('138');
      // What was chosen stays when somebody goes back: the next one begins without it.
      for (const name of ['不收款', /^现金([(（]默认[)）])?$/])
        await page.getByText(name).filter({ visible: true }).first().click();
      await expect(field(page, '现金')).toHaveValue('138');
      await page.goBack();
      await open();
    }
  });
}

test('who picks goods from the list is at the list again with the next bill', async ({ page }) => {
  await login(page);
  await button(page, '新增 销售').click();
  await button(page, '选择货品').click();
  // Of one colour and size: there is nothing to choose but how many.
  const skus = records('dres_style_detail', {}, boss);
  const isAlone = ({ id }: Rec) => skus.filter((sku) => sku.tenantSpuId === id).length === 1;
  const style = records('dres_style', { flag: 1 }, boss).findLast(isAlone);
  const goods = page.getByText(String(style?.code), { exact: true }).filter({ visible: true });
  await goods.click();
  await page.getByRole('button', { name: /增加$/ }).filter({ visible: true }).click();
  await expect(page.getByText('合计数量：1件')).toBeVisible();
  await button(page, '确定').click();
  await button(page, '完成').click();
  await button(page, '去收款').click();
  await confirm(page);
  await nextBill(page);
  await expect(goods).toBeVisible();
  await page.goBack();
  await expect(page.getByText('扫描条码或选择货品')).toBeVisible();
});
