import type { Page } from '@playwright/test';
import { dateText } from '../server/core/records/record';
import { logIn } from '../server/testShop';
import { login } from './login';
import { sellElsewhere } from './sellElsewhere';
import { expect, test } from './shop';
import { yuan } from './yuan';

const sales = (startDate: string) =>
  logIn().ask('vx-rofa-area-diary-for-diary', { startDate, endDate: dateText() }).salesDiary;

const moneyOn = (page: Page) => (money: number) =>
  page.getByText(yuan(money), { exact: true }).filter({ visible: true }).first();

test('a sale at another till stands in the diary by itself, and in its month', async ({ page }) => {
  await login(page);
  await page.getByRole('tab', { name: '经营日记' }).click();
  const figure = moneyOn(page);
  const { salesMoney } = sales(dateText());
  await expect(figure(salesMoney)).toBeVisible();
  sellElsewhere();
  await expect(figure(salesMoney + 100)).toBeVisible();

  await page.getByRole('button', { name: '按日' }).click();
  await page.getByRole('menuitem', { name: '按月' }).click();
  await expect(figure(sales(`${dateText().slice(0, 7)}-01`).salesMoney)).toBeVisible();
});

test('the day’s summary leads to a customer who bought, and knows of it on the way back', async ({
  page,
}) => {
  await login(page);
  await page.getByRole('tab', { name: '经营日记' }).click();
  await page.getByRole('button', { name: '经营汇总' }).click();
  const { salesMoney } = sales(dateText());
  const figure = moneyOn(page);
  await expect(figure(salesMoney)).toBeVisible();
  sellElsewhere('欧阳小满');
  await page.getByRole('button', { name: /^记名消费客户/ }).click();
  await page.getByPlaceholder('搜索客户名称').fill('欧阳');
  // The ranking has only what she bought by now: a tap on a row that moves away is lost.
  await expect(figure(100)).toBeVisible();
  await page.getByText('欧阳小满', { exact: true }).click();
  await expect(page.getByText('客户详情').filter({ visible: true })).toBeVisible();
  await expect(page.getByText('13711112222').filter({ visible: true }).first()).toBeVisible();

  const back = page.getByRole('button', { name: '返回', exact: true }).filter({ visible: true });
  await back.last().click();
  await expect(page.getByPlaceholder('搜索客户名称')).toBeVisible();
  await back.last().click();
  await expect(figure(salesMoney + 100)).toBeVisible();
});
