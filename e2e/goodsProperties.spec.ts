import type { Page } from '@playwright/test';
import { call } from '../server/call';
import { demoLogins } from '../server/demo/seed';
import { login } from './login';
import { expect, test } from './shop';

const visible = (page: Page, name: string | RegExp) =>
  page.getByText(name, { exact: true }).filter({ visible: true }).last();
const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();

test('a brand is added and found by its initials, and colours keep the order of a drag', async ({
  page,
}) => {
  await login(page);
  await page.getByRole('button', { name: '菜单' }).first().click();
  await visible(page, '货品设置').click();
  await visible(page, '品牌').click();
  await button(page, '新增').click();
  await page.getByPlaceholder('请输入品牌').fill('山茶花');
  await button(page, '保存').click();
  const search = page.getByPlaceholder('输入名称或拼音搜索').filter({ visible: true });
  await search.fill('sch');
  await expect(visible(page, '山茶花')).toBeVisible();
  await expect(visible(page, '素锦')).toBeHidden();
  await button(page, '返回').click();

  await visible(page, '颜色').click();
  await visible(page, '我知道了').click();
  await button(page, '编辑 常用色').click();
  const place = async (name: string) => {
    const box = await visible(page, name).boundingBox();
    return { x: (box?.x ?? 0) + 8, y: (box?.y ?? 0) + 8 };
  };
  await expect(visible(page, '米白')).toBeVisible();
  const [from, to] = [await place('黑色'), await place('米白')];
  // A long press lifts the colour; where the machine noticed it too late, nothing has moved.
  await expect(async () => {
    await page.mouse.up();
    await page.mouse.move(from.x, from.y);
    await page.mouse.down();
    await page.waitForTimeout(1000);
    await page.mouse.move(to.x, to.y, { steps: 15 });
    const moved = expect.poll(async () => (await place('米白')).x, { timeout: 15_000 });
    await moved.toBeLessThan(to.x - 5);
  }).toPass();
  await page.mouse.up();
  await button(page, '保存').click();
  await expect(button(page, '新增分组')).toBeVisible();
  await expect(page.getByRole('button', { name: /^(黑色|白色|米白)$/ }).first()).toHaveText('白色');
});

test('goods that were ticked in two searches come back as exactly these', async ({ page }) => {
  const [{ account: mobile, password }] = demoLogins;
  const { data } = call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password, unitId: 1 });
  await page.goto(`/?gallery=chooseGoods&user=${encodeURIComponent(JSON.stringify(data))}`);
  await visible(page, '活动货品').click({ timeout: 30_000 });
  const search = page.getByPlaceholder('名称/款号/条码').filter({ visible: true });
  for (const code of ['A1001', 'B1002']) {
    await search.fill(code);
    await page.getByRole('checkbox', { name: new RegExp(code) }).click();
  }
  await search.fill('C10');
  await expect(page.getByRole('checkbox', { name: /C1003/ })).toBeVisible();
  await button(page, '确定').click();
  await expect(page.getByTestId('answer')).toHaveText(/^2 款/);
});
