import type { Page } from '@playwright/test';
import { total } from '../server/core/records/ledger';
import { dateText, records } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { logIn } from '../server/testShop';
import { login } from './login';
import { scanFirst } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name, exact: true }).filter({ visible: true });

const cash = () => records('account', { name: '现金', shopId: 11 }, boss)[0].id;
const coat = () => records('dres_style_detail', {}, boss)[0];

/** Somebody new pays 379 in cash: for a coat that he takes along, or that he has ordered. */
function paysForCoat(method: 'vx-rofa-saveBill' | 'vx-rofa-saveSaleOrder', userName: string) {
  const till = logIn();
  const { val: compId } = till.ask('vx-mdm-saveCustomer', { userName });
  const { tenantSpuId, colorId, sizeId } = coat();
  const { billNo } = till.ask(method, {
    isPend: 0,
    main: {
      hashKey: method,
      shopId: 11,
      compId,
      proDate: dateText(),
      totalNum: 1,
      totalMoney: 379,
    },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 379, realPrice: 379, money: 379 }],
    payways: [{ typeId: 1, accountId: cash(), money: 379, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  return billNo as string;
}

test('what somebody has paid for his order isn’t paid out to him as his credit as well', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const billNo = paysForCoat('vx-rofa-saveSaleOrder', '定金先生');
  await login(page);
  await text(page, '客户').first().click();
  await text(page, '定金先生').first().click();
  const deposit = text(page, `订单${billNo}还有货未取，定金 ¥379.00`);
  await expect(deposit).toBeVisible();
  await button(page, '收款').click();
  await field(page, '现金').fill('-379');
  await expect(text(page, '余额中有 ¥379.00 是订单定金，请先作废或结束订单。')).toBeVisible();
  await expect(button(page, /^确认收款/)).toBeDisabled();
  await button(page, '返回').last().click();
  await button(page, '离开').click();
  await deposit.click();
  await expect(button(page, '发货')).toBeVisible();
});

/** A coat that comes back on a bill which names neither its sale nor its customer. */
async function takesCoatBack(page: Page) {
  await button(page, '新增 销售').click();
  await scanFirst(page, String(coat().barcode));
  await page.getByTestId('bill-line').click();
  await field(page, '数量').fill('-1');
  await button(page, '确定').click();
}

test('a trainee pays nothing out to who says that he is no member, and puts the bill aside', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  paysForCoat('vx-rofa-saveBill', '退货先生');
  const drawer = total('account', cash());
  await login(page, { ...demoLogins[0], account: '13800000005' });
  await takesCoatBack(page);
  await expect(text(page, /退款需要有“退款”权限的同事办理/)).toBeVisible();
  await button(page, '去退款').click();
  // One stands above the bill, too.
  await expect(button(page, '挂单')).toHaveCount(2);
  await button(page, '挂单').last().click();
  await expect(page.getByTestId('bill-line')).toHaveCount(0);
  expect(total('account', cash())).toBe(drawer);
});

test('who may refund is led from a returned coat to its sale', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const billNo = paysForCoat('vx-rofa-saveBill', '退货先生');
  await login(page);
  await takesCoatBack(page);
  const offer = text(page, `最近售给退货先生（${billNo}），打开退货？`);
  await expect(offer).toBeVisible();
  await offer.click();
  await button(page, '退货').click();
  await expect(page.getByRole('checkbox').filter({ hasText: '可退 1' })).toBeVisible();
});
