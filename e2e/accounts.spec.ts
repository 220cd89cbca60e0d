import type { Page } from '@playwright/test';
import { post } from '../server/core/records/ledger';
import { dateText } from '../server/core/records/record';
import { payByScan } from '../server/demo/payByScan';
import { demoSecurityCode } from '../server/demo/seedUnit';
import { logIn } from '../server/testShop';
import { codeOn } from './cameraOfPhone';
import { login } from './login';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
const shown = (page: Page, text: string) => page.getByText(text).filter({ visible: true });

test('an expense of a new category stands in its day and on its account', async ({ page }) => {
  await login(page);
  await button(page, '店铺菜单').click();
  await button(page, '收支').click();
  await button(page, '新增').click();
  await shown(page, '请选择支出类型').click();
  await expect(page.getByRole('heading', { name: '收支类型' })).toBeVisible();
  await button(page, '新增').click();
  await page.getByPlaceholder('请输入类型名称').fill('停车费');
  await button(page, '确定').click();
  await expect(shown(page, '停车费')).toBeVisible();
  await button(page, /^账户.*现金/).click();
  await button(page, /^支付宝/).click();
  await page.getByRole('textbox', { name: '金额' }).filter({ visible: true }).fill('25');
  await button(page, '保存').click();
  await expect(button(page, /停车费.*支付宝.*-¥25\.00/)).toBeVisible();
});

/** A customer paid in 900 online, of which the shop has only 800 left. */
function rechargeWithoutCover() {
  const till = logIn();
  const { shopId } = till.record;
  const accounts = till.ask('vx-fin-acct-list-by-tenantReal', { shopId }).rows;
  const { id, balMoney } = accounts.find(({ name }: { name: string }) => name === '扫码收款');
  const compId = till.ask('vx-mdm-saveCustomer', { userName: '林晓', mobile: '13866660001' }).val;
  const { val } = till.ask('vx-mdm-payForRechargeMoney', {
    isPend: '0',
    main: { hashKey: 'online', shopId, compId, rechargeMoney: 900, proDate: dateText() },
    payways: [{ typeId: 16384, accountId: id, money: 900, payFlag: 0, tallyType: 2 }],
  });
  payByScan(till.ask, val, { kind: 'recharge' });
  post(0, dateText(), [{ what: 'account', a: id, num: -100 - balMoney }]);
}

test('an online payment goes back by itself once the shop has topped up', async ({
  page,
  context,
}) => {
  rechargeWithoutCover();
  await login(page);
  await button(page, '店铺菜单').click();
  await button(page, '资金账户').click();
  await expect(shown(page, '资金账户 · 人民路店')).toBeVisible();
  await button(page, /^扫码收款/).click();
  await button(page, '查看账户流水').click();
  await button(page, /林晓.*¥900\.00/).click();
  await button(page, '退款').click();
  await button(page, '确定').click();
  await page.getByPlaceholder('请输入安全码').fill(demoSecurityCode);
  await button(page, '确定').click();
  await expect(shown(page, '退款未完成')).toBeVisible();

  const bank = await context.newPage();
  await bank.goto(await codeOn(page));
  await bank.getByRole('button', { name: '支付' }).click();
  await expect(bank.getByText('已退款')).toBeVisible();
  await expect(shown(page, '账户充值')).toBeVisible();
  await expect(button(page, /林晓/)).toBeHidden();
});
