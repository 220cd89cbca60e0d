import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { codeIn } from './cameraOfPhone';
import { codeSentTo } from './codeSentTo';
import { login } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

test('a new sticker is bound and set up; customers find it by its code, and what they tap is counted', async ({
  page,
  context,
}) => {
  await login(page);
  await page.getByRole('tab', { name: '营销' }).click();
  await button(page, /引流贴纸/).click();
  await button(page, '扫码绑定').click();
  await page.getByLabel('输入编码').fill('VT260101');
  await button(page, '确定').click();
  await button(page, '请选择').first().click();
  await page.getByRole('radio', { name: '万象城店' }).click();
  await button(page, '确定').click();
  await button(page, '绑定贴纸').click();
  await button(page, '去设置功能').click();

  await button(page, '添加功能或调整顺序').click();
  for (const name of ['领优惠券', '加微信', '发朋友圈', '连 Wi-Fi'])
    await button(page, `添加${name}`).click();
  await button(page, '保存').click();
  await button(page, /^连 Wi-Fi/).click();
  await page.getByLabel('Wi-Fi 名称').fill('Muzi');
  await page.getByLabel('Wi-Fi 密码').fill('welcome168');
  await button(page, '保存').click();
  await button(page, /^加微信/).click();
  const chooser = page.waitForEvent('filechooser');
  await button(page, '上传').click();
  await button(page, '从相册选择').click();
  const picture = { name: 'code.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await (await chooser).setFiles(picture);
  await expect(page.getByLabel('删除图片')).toBeVisible();
  await button(page, '保存').click();
  await button(page, /^发朋友圈/).click();
  const shop = { 门店名称: '木子女装', 门店地址: '人民路168号', 经营品类: '女装' };
  for (const [name, text] of Object.entries(shop)) await page.getByLabel(name).fill(text);
  for (const [index, text] of ['周末去逛了逛', '大衣真好看'].entries()) {
    await button(page, '自己写一条').click();
    await page.getByLabel(`推荐文案 ${index + 1}`, { exact: true }).fill(text);
  }
  await button(page, '保存').click();
  await button(page, /^领优惠券/).click();
  await button(page, /^优惠券/).click();
  await button(page, '添加').click();
  await page.getByRole('checkbox', { name: /满300减40/ }).click();
  await page.getByRole('checkbox', { name: /周末满减券/ }).click();
  await button(page, '保存').click();
  await button(page, '移除周末满减券').click();
  await button(page, '确定').click();
  await button(page, '保存').click();
  await expect(page.getByText('待设置')).toHaveCount(0);

  await button(page, '返回').click();
  await button(page, '二维码').first().click();
  const saved = page.waitForEvent('download');
  await button(page, '保存到相册').click();
  const address = await codeIn(readFileSync(await (await saved).path()));
  await expect(button(page, '取消')).toBeHidden();

  const phone = await context.newPage();
  await phone.goto(address);
  const offers = phone.locator('summary b');
  await expect(offers).toHaveText(['领优惠券', '加微信', '发朋友圈', '连 Wi-Fi']);
  await offers.first().click();
  await expect(phone.getByText('满300减40').first()).toBeVisible();
  await offers.nth(2).click();
  const proposed = phone.locator('blockquote').filter({ visible: true });
  const first = await proposed.textContent();
  await phone.getByRole('button', { name: '换一条' }).click();
  await expect(proposed).not.toHaveText(String(first));
  await phone.getByRole('button', { name: '复制文字' }).click();
  await expect(phone.getByRole('button', { name: '已复制' })).toBeVisible();
  await offers.last().click();
  await expect(phone.getByText('welcome168')).toBeVisible();

  await button(page, '数据').first().click();
  await expect(page.getByText('打开次数')).toBeVisible();
  const figures = page
    .locator('text=/^(打开次数|领优惠券|加微信|发朋友圈|连 Wi-Fi)$/')
    .locator('..');
  await expect(figures).toHaveText([/次数1/, /券1/, /微信0/, /朋友圈1/, /Fi1/]);

  await phone.reload();
  await offers.first().click();
  const mobile = '13912345678';
  await phone.getByLabel('手机号').fill(mobile);
  await phone.getByRole('button', { name: '领取' }).click();
  // No message leaves the shop: who works there tells the code.
  await expect(phone.getByText('请向店员要验证码')).toBeVisible();
  await phone.getByLabel('验证码').fill(await codeSentTo(mobile, 'claim'));
  await phone.getByRole('button', { name: '领取' }).click();
  await expect(phone.getByRole('status')).toContainText('已领取1张优惠券');
});
