import type { Page } from '@playwright/test';
import { records } from '../server/core/records/record';
import { login } from './login';
import { expect, test } from './shop';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

test('three goods are shared to be tried on, once there are credits for it', async ({ page }) => {
  await login(page);
  await button(page, 'AI中心').click();
  await button(page, /^AI试衣/).click();
  const note = page.getByText(/没有接入生成试穿图片的服务/).filter({ visible: true });
  await expect(note).toBeVisible();
  await button(page, '开始使用').click();
  await expect(note).toBeVisible();
  for (const name of ['翻领宽松风衣', '轻薄立领羽绒服', '面包服羽绒服']) {
    await page.getByRole('checkbox', { name }).first().click();
  }
  await button(page, /充值$/).click();
  await page.frameLocator('iframe').getByRole('button', { name: '免费增加100点' }).click();
  await expect(page.frameLocator('iframe').getByText('无需付款')).toBeVisible();
  await expect(page.frameLocator('iframe').getByText('剩余200点')).toBeVisible();
  await button(page, '关闭').click();
  await expect(page.getByText('剩余200点')).toBeVisible();

  await button(page, '分享试穿').click();
  await expect(note).toHaveCount(2);
  await button(page, '每位客户次数 减少').click();
  await button(page, '分享试穿').last().click();
  await button(page, '复制链接').click();
  const [share] = records('tryOnShare', {}, BOSS).slice(-1);
  expect(share).toMatchObject({ maxFittingCount: 10, maxFittingCountPerCustomer: 2 });

  await button(page, '试衣记录').click();
  await page.getByRole('tab', { name: '已购买' }).click();
  await expect(page.getByText(/^[0-2]天后购买$/).first()).toBeVisible();
  for (let months = 0; months < 2; months += 1) await button(page, '上个月').click();
  await button(page, '去选择货品').click();
  await expect(page.getByRole('checkbox', { name: '面包服羽绒服', checked: true })).toBeVisible();
  await page.goto(`/web/aiFitting?shareId=${share.shareId}`);
  await expect(page.getByRole('listitem')).toHaveCount(3);
});
