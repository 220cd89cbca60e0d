import type { Page } from '@playwright/test';
import { records, update } from '../server/core/records/record';
import { login } from './login';
import { expect, test } from './shop';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const saves = (form: string | null) => decodeURIComponent(form ?? '').includes('"months"');

test('a period that is pressed while another one is typed is the only one to be saved', async ({
  page,
}) => {
  // In a chain nobody has points expire by hand.
  for (const { id } of records('upstream', {}, BOSS)) update('upstream', id, { flag: 0 }, BOSS);
  await login(page);
  await page.getByRole('search').click();
  await page.getByPlaceholder('搜索货品、客户、功能').fill('积分规则');
  await button(page, /积分规则/)
    .first()
    .click();
  await page.getByText('积分有效期').filter({ visible: true }).click();

  const saved: string[] = [];
  page.on('request', (request) => {
    if (saves(request.postData())) saved.push(decodeURIComponent(request.postData() ?? ''));
  });
  const months = page.getByLabel('自定义月数（1-60）');
  await months.fill('9');
  await button(page, '12个月').click();
  await expect(months).toHaveValue('12');
  await expect(button(page, '立即过期')).toBeEnabled();
  await months.fill('7');
  await button(page, '2年').tap();
  await expect(months).toHaveValue('24');
  await expect(button(page, '立即过期')).toBeEnabled();
  await months.fill('8');
  await months.press('Enter');
  await expect
    .poll(() => saved.map((form) => /"months":(\d+)/.exec(form)?.[1]))
    .toEqual(['12', '24', '8']);
});
