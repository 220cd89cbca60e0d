import type { Page } from '@playwright/test';
import { connectCode } from '../server/chain/connecting';
import { supplyingUnits } from '../server/chain/membership';
import { login } from './login';
import { expect, test } from './shop';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/** What a wholesaler shows who would like to supply the shop. */
function wholesalersCode(origin = '') {
  const [wholesaler] = supplyingUnits().filter(({ id }) => id === 5);
  return connectCode({ unitId: 5, shopId: 51 }, wholesaler, { ...BOSS, origin });
}

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
const shown = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

test('the owner scans a wholesaler’s code, and finds the link until he ends it', async ({
  page,
  baseURL,
}) => {
  await login(page);
  await button(page, '扫码').click();
  await page.getByPlaceholder('输入编码').fill(wholesalersCode(baseURL));
  await button(page, '确定').click();
  await expect(page.getByText('确定与“暖绒针织批发”建立连接吗？')).toBeVisible();
  await button(page, '接受').click();
  await button(page, '选择对应的供应商').click();
  await expect(shown(page, '对应供应商：暖绒针织批发')).toBeVisible();
  await page.goBack();
  await button(page, '快捷功能').click();
  await button(page, '全部功能').click();
  await button(page, '关联上游').click();
  await expect(shown(page, '暖绒针织批发')).toBeVisible();
  await button(page, '解除关联').click();
  await button(page, '确定').click();
  // What he has sold to the shop isn't in stock.
  await button(page, '继续').click();
  await expect(shown(page, '暖绒针织批发')).toHaveCount(0);
  await expect(shown(page, '锦绣服饰批发')).toBeVisible();
});
