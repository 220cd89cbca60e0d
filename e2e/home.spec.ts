import type { Page } from '@playwright/test';
import { update } from '../server/core/records/record';
import { testControl } from '../server/core/testControl';
import { demoLogins } from '../server/demo/seed';
import { findLogin } from '../server/login/accounts';
import { login } from './login';
import { placeOf } from './placeOf';
import { salesOfToday } from './salesOfToday';
import { sellElsewhere } from './sellElsewhere';
import { expect, test } from './shop';

const [boss, , clerk] = demoLogins;

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });
const amount = (money: number) => `${money.toLocaleString('en-US')} 元`;

test('the day’s figures follow a sale, can be hidden, and say when they are old', async ({
  page,
}) => {
  await login(page);
  const before = salesOfToday().totalMoney;
  await expect(text(page, amount(before))).toBeVisible();
  sellElsewhere();
  await button(page, '快捷功能').click();
  await button(page, '全部功能').click();
  await button(page, '返回').click();
  await expect(text(page, amount(before + 100))).toBeVisible();

  await page.getByRole('switch', { name: '显示金额' }).click();
  await expect(text(page, amount(before + 100))).toHaveCount(0);
  await page.reload();
  await expect(text(page, '*** 元').first()).toBeVisible();
  await page.getByRole('switch', { name: '显示金额' }).click();
  await expect(text(page, amount(before + 100))).toBeVisible();

  testControl.set('vx-rofa-index-diary', { refuse: '服务器繁忙' });
  await button(page, /今天/).click();
  await button(page, '近30天').click();
  await expect(text(page, '服务器繁忙')).toBeVisible();
  await button(page, '确定').click();
  await expect(button(page, /今天/)).toBeVisible();
  await expect(text(page, amount(before + 100))).toBeVisible();
});

test('a clerk sees only the figures that the position allows', async ({ page }) => {
  await login(page, clerk);
  await expect(button(page, '新增 销售')).toBeVisible();
  // What he may not see isn't there, and neither is the way to it.
  await expect(page.getByText('***')).toHaveCount(0);
  await expect(text(page, amount(salesOfToday().totalMoney))).toHaveCount(0);
  await expect(button(page, '新增 进货')).toHaveCount(0);
  await expect(text(page, '经营日记')).toHaveCount(0);
  await button(page, '快捷功能').click();
  await button(page, '全部功能').click();
  await expect(text(page, '上游库存快查')).toBeVisible();
  await expect(text(page, '批零业务设置')).toHaveCount(0);
});

test('favourite functions are chosen, dragged into order and kept', async ({ page }) => {
  await login(page);
  await button(page, '快捷功能').click();
  await button(page, '编辑').click();
  await button(page, '删除收款').click();
  await button(page, '新增 次卡消费').click();
  const last = page.getByTestId(/^drag-/).last();
  const first = page.getByTestId('drag-0');
  const [from, to] = [await placeOf(last), await placeOf(first)];
  await page.mouse.move(from.x + 5, from.y + 5);
  await page.mouse.down();
  await page.mouse.move(to.x + 5, to.y + 5, { steps: 12 });
  await page.mouse.up();
  await button(page, '保存').click();
  await expect(text(page, '保存成功')).toBeVisible();

  await page.reload();
  await button(page, '快捷功能').click();
  const tiles = page.getByRole('button', { name: /^(次卡消费|开单|收款)$/ });
  await expect(tiles).toHaveText([/次卡消费$/, /开单$/]);
  await button(page, '次卡消费').click();
  await expect(text(page, /次卡消费/).last()).toBeVisible();
});

test('an account without a password sets one, and may then log in with the face', async ({
  page,
}) => {
  await login(page);
  const nobody = { id: '', unitId: 0, shopId: 0, userId: 0, isBoss: false, origin: '' };
  update('login', findLogin(boss.account).id, { password: '' }, nobody);
  // A device that recognises faces.
  await page.goto(`/?phone=${boss.account}`);
  const field = page.getByLabel('6-16位字母或数字');
  await field.fill('123456');
  await button(page, '确定').click();
  await expect(text(page, '密码过于简单，请重新设置')).toBeVisible();
  await field.fill(boss.password);
  await field.press('Enter');

  await button(page, '立即开启').click();
  const confirm = page.getByLabel('请输入密码');
  await confirm.fill('wrong123');
  await button(page, '确定').click();
  await expect(text(page, '密码错误')).toBeVisible();
  await confirm.fill(boss.password);
  await button(page, '确定').click();
  await expect(text(page, '面容登录已开启')).toBeVisible();
  await page.reload();
  await expect(button(page, '快捷功能')).toBeVisible();
  await expect(text(page, '开启面容登录')).toHaveCount(0);
});
