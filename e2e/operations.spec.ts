import type { Page } from '@playwright/test';
import { records } from '../server/core/records/record';
import { login } from './login';
import { expect, test } from './shop';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const tick = (page: Page, name: string | RegExp) =>
  page.getByRole('checkbox', { name }).filter({ visible: true }).first();

test('what sold out is ordered, and what nobody buys is put on offer', async ({ page }) => {
  await login(page);
  await button(page, 'AI中心').click();
  await page.getByRole('button', { name: '运营助手' }).filter({ visible: true }).click();

  await button(page, '补货建议 查看建议').click();
  await page.getByPlaceholder('名称/款号').fill('T3001');
  await tick(page, /^亚麻系带衬衫/).click();
  await button(page, '生成补货单').click();
  await button(page, '还没到货：向供应商订货').click();
  await expect(page.getByText('采购订单生成成功')).toBeVisible();
  const [order] = records('purchaseOrder', {}, BOSS).slice(-1);
  expect(order.totalNum).toBe(2);
  await expect(page.getByText(order.billNo).filter({ visible: true })).toBeVisible();
  await page.goBack();
  await page.goBack();

  await button(page, '滞销促销 创建活动').click();
  await tick(page, '双面穿马甲').click();
  await button(page, '创建活动').last().click();
  await button(page, '满额减').click();
  await page.getByPlaceholder('请输入活动名称').fill('清仓');
  await expect(page.getByText('已选1款')).toBeVisible();
  const numbers = page.getByRole('textbox').filter({ visible: true });
  await numbers.nth(-2).fill('200');
  await numbers.last().fill('50');
  await button(page, '保存').click();
  await expect(button(page, '滞销促销 创建活动')).toBeVisible();
  const [activity] = records('activity', {}, BOSS).slice(-1);
  expect(activity).toMatchObject({ actName: '清仓', spuList: [{ spuName: '双面穿马甲' }] });
});
