import type { Page } from '@playwright/test';
import { records } from '../server/core/records/record';
import { login } from './login';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).filter({ visible: true });

test('what a cloud scanner reads is on the bill', async ({ page, server, request }) => {
  await login(page);
  await page.getByRole('search').click();
  await page.getByPlaceholder('搜索货品、客户、功能').fill('智能扫码枪');
  await button(page, '智能扫码枪').first().click();
  await button(page, '输入编号添加').click();
  await page.getByRole('textbox').last().fill('QS10001');
  await button(page, '确定').click();
  await button(page, '使用 QS10001').click();
  await expect(button(page, '取消使用 QS10001')).toBeVisible();

  await page.goto('/');
  await button(page, '新增 销售').click();
  await expect(page.getByText('扫描条码或选择货品')).toBeVisible();
  const [{ barcode }] = records('dres_style_detail', {}, boss);
  const form = { code: 'QS10001', read: String(barcode) };
  await expect(async () => {
    const answer = await request.post(`http://localhost:${server.port}/web/devices`, { form });
    expect(await answer.text()).toContain('已扫描');
  }).toPass();
  await expect(page.getByTestId('bill-line')).toHaveCount(1);
});
