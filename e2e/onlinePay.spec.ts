import type { Page } from '@playwright/test';
import { decideOutside } from '../server/core/background/outsideWork';
import { codeSentTo } from './codeSentTo';
import { login } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, name: string) =>
  page.getByText(name, { exact: true }).filter({ visible: true });

async function openMenu(page: Page, entry: string) {
  await button(page, '店铺菜单').click();
  await text(page, entry).click();
}

test('a shop without online payment applies for it, and takes it as soon as it is approved', async ({
  page,
  context,
}) => {
  const samples = await context.newPage();
  await samples.goto('/web/sampleCards');
  await expect(samples.locator('a[href]')).toHaveCount(6);
  const photos = await samples.evaluate(() =>
    Array.from(document.querySelectorAll('a'), ({ href }) => href),
  );
  await samples.close();

  async function upload(title: string, photo: number) {
    await button(page, title).click();
    const chooser = page.waitForEvent('filechooser');
    await text(page, '从相册选择').click();
    const buffer = Buffer.from(photos[photo].split(',')[1], 'base64');
    await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
    await expect(text(page, `更换${title}`)).toBeVisible();
  }

  const dialog = page.getByRole('dialog');
  await login(page);
  await openMenu(page, '切换门店');
  await text(page, '解放街店').click();
  await openMenu(page, '资金账户');
  await page.getByText('开通扫码收款').click();
  const web = page.frameLocator('iframe').last();
  // By key: a click would miss a page that is still sliding in.
  await web.getByRole('button', { name: '立即开通' }).press('Enter');
  await web.getByRole('button', { name: '填写开通资料' }).press('Enter');

  await text(page, '身份证').click();
  await upload('人像面', 0);
  await upload('国徽面', 1);
  await expect(page.getByLabel('身份证号')).toHaveValue('330100199001010017');
  await button(page, '保存').click();

  await text(page, '门头及店内照').click();
  await upload('门头照', 4);
  await upload('店内照', 5);
  await text(page, '门店地址').click();
  await text(page, '所在地区').click();
  await dialog.getByRole('button', { name: '确定' }).click();
  await expect(dialog).toHaveCount(0);
  await page.getByLabel('详细地址').fill('解放街25号');
  await button(page, '确定').click();
  await page.getByLabel('负责人手机号').fill('13800000001');
  await button(page, '保存').click();

  await text(page, '银行卡').click();
  await upload('结算银行卡', 3);
  await expect(page.getByLabel('银行卡号')).toHaveValue('6225880000001234');
  await button(page, '保存').click();
  await button(page, '同意协议并提交').click();
  await expect(dialog).toBeVisible();
  await dialog.getByRole('textbox').fill(await codeSentTo('13800000001', 'merchant'));
  await dialog.getByRole('button', { name: '确定' }).click();
  await expect(text(page, '提交成功')).toBeVisible();
  decideOutside(Number.POSITIVE_INFINITY);
  await expect(web.getByText('已开通')).toBeVisible();
  // The page of the application, and the one that told of it.
  await text(page, '关闭').click();
  await text(page, '关闭').click();
  await expect(text(page, '扫码收款')).toBeVisible();
});
