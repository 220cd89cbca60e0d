import type { Page } from '@playwright/test';
import { dateText } from '../server/core/records/record';
import { testControl } from '../server/core/testControl';
import { logIn } from '../server/testShop';
import { login } from './login';
import { placeOf } from './placeOf';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });

/** Sells three pieces at 100 each, and gives the bill's id. */
function sellThree(till: ReturnType<typeof logIn>, way = '现金') {
  const { shopId } = till.record;
  const [shirt] = till.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = shirt;
  const accounts = till.ask('vx-fin-acct-list-by-tenantReal', { shopId }).rows;
  const account = accounts.find(({ name }: { name: string }) => name === way);
  const line = { tenantSpuId, colorId, sizeId, num: 3, price: 100, realPrice: 100, money: 300 };
  return till.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'three pieces', shopId, proDate: dateText(), totalNum: 3, totalMoney: 300 },
    details: [line],
    payways: [{ typeId: 1, accountId: account.id, money: 300, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  }).val as number;
}

async function bringOneBack(page: Page, till: ReturnType<typeof logIn>, id: number) {
  await login(page);
  await text(page, '销售').first().click();
  const { billNo } = till.ask('vx-rofa-sales-bill-list', { ids: id }).rows[0];
  await page.getByTestId('history-bill').filter({ hasText: billNo }).click();
  await button(page, '退货').click();
  await page.getByRole('checkbox').filter({ hasText: '可退 3' }).click();
  await button(page, '退货(1)').click();
}

test('one piece of a sale comes back for cash, and the day’s figures know it', async ({ page }) => {
  const till = logIn();
  const today = { startDate: dateText(), endDate: dateText() };
  const turnover = () => till.ask('vx-rofa-index-diary', today).salesDiary.totalMoney as number;
  const id = sellThree(till);
  const before = turnover();
  await bringOneBack(page, till, id);
  await button(page, '现金').click();
  const cash = page.getByRole('textbox', { name: '现金' });
  await cash.click();
  await page.keyboard.type('.5');
  await expect(text(page, '¥0.50')).toBeVisible();
  await cash.fill('100');
  testControl.set('vx-rofa-getBillFull', { delayMs: 3000 });
  await button(page, '确认退款').click();
  await expect(text(page, /^退款成功\s+退还现金 ¥100.00$/)).toBeVisible();
  expect(turnover()).toBe(before - 100);

  // Who is quicker than the page beneath, which loads again, sees the same.
  await button(page, '退货').click();
  await expect(page.getByRole('checkbox').filter({ hasText: '可退 2' })).toBeVisible();
});

test('the accounts of a refund stay where they are, whichever one is tapped', async ({ page }) => {
  const till = logIn();
  await bringOneBack(page, till, sellThree(till, '银行卡'));
  const toSend = text(page, '请自己转给顾客 ¥100.00');
  await expect(toSend).toBeVisible();
  const before = await placeOf(button(page, '银行卡'));
  await button(page, '现金').click();
  await expect(toSend).toBeHidden();
  expect(await placeOf(button(page, '银行卡'))).toEqual(before);
});
