import type { Page } from '@playwright/test';
import { login } from './login';
import { photoOfTicket } from './photoOfTicket';
import { expect, test } from './shop';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });

test('a paper ticket is photographed, its totals are taken over, and it is found again', async ({
  page,
}) => {
  const photo = await photoOfTicket(page);
  await login(page);
  await button(page, '店铺菜单').click();
  await text(page, '供应商小票').click();
  await button(page, '登记小票').click();
  await text(page, /^单张小票/).click();
  await text(page, '点击上传小票图片').click();
  const chooser = page.waitForEvent('filechooser');
  await text(page, '从相册选择').click();
  await (await chooser).setFiles([photo]);
  await text(page, '填入').click();
  await expect(page.getByRole('textbox', { name: '进货数量' })).toHaveValue('5');
  await text(page, '请选择供应商').click();
  await text(page, '锦绣服饰批发').click();
  await page.getByPlaceholder('请输入备注内容').fill('周三到货');
  await button(page, '保存').click();
  await expect(text(page, '周三到货')).toBeVisible();
  const search = page.getByPlaceholder('搜索单号、供应商、备注');
  await search.fill('周三');
  await search.press('Enter');
  await expect(text(page, '上午到货，少一件L码')).toHaveCount(0);
  await expect(text(page, '周三到货')).toBeVisible();
});
