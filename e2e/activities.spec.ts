import type { Page } from '@playwright/test';
import { records } from '../server/core/records/record';
import { login } from './login';
import { scanFirst } from './scan';
import { expect, test } from './shop';
import { yuan } from './yuan';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const shown = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

/** An activity that is open for chosen goods from today on takes in a style that no other one has. */
function freeGoods() {
  const taken = records('activity', {}, boss).flatMap(({ spuList }) => spuList ?? []);
  const ids = new Set(taken.map(({ spuId }) => spuId));
  const isFree = ({ id, stdprice1 }: { id: number; stdprice1?: number }) =>
    !ids.has(id) && Number(stdprice1) > 200;
  const style = records('dres_style', { flag: 1, special: 0, priceBySku: 0 }, boss).find(isFree);
  const [{ barcode }] = records('dres_style_detail', { tenantSpuId: style?.id }, boss);
  return { code: style?.code, price: Number(style?.stdprice1), barcode };
}

async function sellTwo(page: Page, barcode: string, money: number) {
  await button(page, '新增 销售').click();
  await scanFirst(page, barcode, barcode);
  await expect(page.getByTestId('due').filter({ visible: true })).toHaveText(yuan(money));
}

test('two pieces for a price: set up, sold, ended', async ({ page, server }) => {
  expect(server.port).toBeGreaterThan(0);
  const { code, price, barcode } = freeGoods();
  await login(page);
  await shown(page, '营销').last().click();
  await shown(page, 'N元任选').click();
  await button(page, '新增').click();

  await page.getByRole('textbox', { name: '活动名称' }).fill('任选2件');
  for (const day of ['开始日期', '结束日期']) {
    await button(page, `${day} 请选择`).click();
    await button(page, '确定').click();
    await expect(button(page, RegExp(`^${day} \\d`))).toBeVisible();
  }
  await button(page, '活动货品 请选择').click();
  await shown(page, '部分货品').click();
  await page.getByPlaceholder('名称/款号/条码').fill(code);
  await page.getByRole('checkbox', { name: RegExp(code) }).click();
  await button(page, '确定').click();
  await expect(button(page, '活动货品 已选1款')).toBeVisible();
  await page.getByTestId('rule-num').fill('2');
  await page.getByTestId('rule-value').fill('99.5');
  await button(page, '保存').click();
  await expect(button(page, /任选2件99.5元/)).toBeVisible();

  await button(page, '返回').click();
  await shown(page, '首页').first().click();
  await sellTwo(page, barcode, 99.5);
  await button(page, '去收款').click();
  await button(page, /^确认收款/).click();
  await button(page, '完成').click();

  await shown(page, '营销').last().click();
  await shown(page, 'N元任选').click();
  await button(page, '结束').click();
  await button(page, '确定').click();
  await expect(shown(page, '暂无活动')).toBeVisible();
  await button(page, '返回').click();
  await shown(page, '首页').first().click();
  await sellTwo(page, barcode, 2 * price);
});

test('a discount from its tile to the till, and what the sale gives back in the statistics', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const { code, price, barcode } = freeGoods();
  await login(page);
  await shown(page, '营销').last().click();
  await shown(page, '限时折扣').click();
  await button(page, '新增').click();
  await page.getByRole('textbox', { name: '活动名称', exact: true }).fill('换季');
  for (const day of ['开始日期', '结束日期']) {
    await button(page, `${day} 请选择`).click();
    await button(page, '确定').click();
    await expect(button(page, RegExp(`^${day} \\d`))).toBeVisible();
  }
  await button(page, '活动货品 请选择').click();
  await page.getByPlaceholder('名称/款号/条码').fill(code);
  await page.getByRole('checkbox', { name: RegExp(code) }).click();
  await button(page, '确定').click();
  await page.getByRole('textbox', { name: /折扣$/ }).fill('80');
  await button(page, '确定').click();
  await expect(button(page, '活动货品 已选1款')).toBeVisible();
  await button(page, '保存').click();
  await expect(shown(page, '换季')).toBeVisible();

  await button(page, '返回').click();
  await shown(page, '首页').first().click();
  const paid = (2 * price * 8) / 10;
  await sellTwo(page, barcode, paid);
  const buyer = records('sc_user_cust', { discount: 1 }, boss).at(-1);
  await button(page, '选择客户').click();
  await page.getByPlaceholder('搜索姓名、手机号、备注').fill(buyer?.userName);
  await shown(page, buyer?.userName).last().click();
  await button(page, '去收款').click();
  await button(page, /^确认收款/).click();
  await button(page, '完成').click();

  await shown(page, '营销').last().click();
  await shown(page, '消费返利').click();
  await button(page, '返利统计').click();
  // 5 % from 300 on, in whole yuan.
  await expect(button(page, RegExp(buyer?.userName))).toBeVisible();
  await expect(shown(page, `¥${Math.floor(paid * 0.05)}.00`)).toBeVisible();
});
