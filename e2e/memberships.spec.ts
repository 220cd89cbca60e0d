import { login } from './login';
import { expect, test } from './shop';

test('a card for ten uses is sold, used once, and nine are left', async ({ page }) => {
  const shown = (name: string | RegExp) =>
    page.getByRole('button', { name, exact: typeof name === 'string' }).filter({ visible: true });
  const text = (name: string) => page.getByText(name, { exact: true }).filter({ visible: true });
  await login(page);
  await page.getByRole('tab', { name: '营销' }).click();
  await text('次卡管理').last().click();
  await shown('开次卡').last().click();
  await text('客户').last().click();
  await text('马慧玲').first().click();
  await shown(/确认开卡/).click();
  await expect(text('干洗十次卡')).toBeVisible();
  await shown('完成').click();

  await text('持卡客户').last().click();
  await text('马慧玲').last().click();
  await shown('次卡消费').click();
  await shown('确认消费').click();
  await shown('完成').click();
  await expect(text('9')).toBeVisible();
});
