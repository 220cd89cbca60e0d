import { login } from './login';
import { expect, test } from './shop';

test('from the diary to the goods behind a colour, and to those that lie about', async ({
  page,
}) => {
  await login(page);
  await page.getByRole('tab', { name: '经营日记' }).click();
  await page.getByRole('button', { name: '货品分析' }).click();
  const details = page.getByRole('link', { name: '查看明细' }).filter({ visible: true });
  await details.first().click();
  await page.getByText('颜色', { exact: true }).filter({ visible: true }).click();
  await page.getByRole('link', { name: '藏青' }).filter({ visible: true }).click();
  await expect(page.getByText('货品销售分析')).toBeVisible();
  await page
    .getByRole('button', { name: /^库存数/ })
    .filter({ visible: true })
    .first()
    .click();
  await expect(
    page.getByText('藏青', { exact: true }).filter({ visible: true }).first(),
  ).toBeVisible();

  await page.goBack();
  await page.goBack();
  await details.nth(1).click();
  await page.getByRole('button', { name: '30天' }).click();
  await page.getByRole('textbox').filter({ visible: true }).last().fill('100');
  await page.getByRole('button', { name: '确定' }).filter({ visible: true }).last().click();
  await expect(page.getByRole('button', { name: '100天' })).toBeVisible();
  await expect(page.getByText('双面穿马甲').filter({ visible: true })).toBeVisible();
  await expect(page.getByText('扎染方巾').filter({ visible: true })).toBeHidden();
});
