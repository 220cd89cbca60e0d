import type { Page } from '@playwright/test';
import { records } from '../server/core/records/record';
import { testControl } from '../server/core/testControl';
import { demoLogins } from '../server/demo/seed';
import { logIn } from '../server/testShop';
import { login } from './login';
import { expect, test } from './shop';

const SELLER = '13800000031';
const buyer = demoLogins.find(({ account }) => account === '13800000013') as (typeof demoLogins)[0];

const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });
const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

/** The wholesaler sells so many pieces to the shop. */
function sellToShop(num: number) {
  const seller = logIn(SELLER);
  const session = { ...seller.record, id: '', isBoss: true, origin: '' } as never;
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, session);
  const [{ id: compId }] = records('sc_user_cust', { buyerUnitId: 1 }, session);
  const money = num * 10;
  seller.ask('vx-rofa-saveBill', {
    main: { hashKey: `get goods ${num}`, compId, totalMoney: money },
    details: [{ tenantSpuId, colorId, sizeId, num, price: 10, realPrice: 10, money }],
    isPend: 0,
    payways: [],
    fin: { balance: -money },
  });
}

test('who only buys from wholesalers sees a new delivery, and whom the supplier stands for', async ({
  page,
}) => {
  await login(page, buyer);
  await text(page, '小票').waitFor();
  sellToShop(777);
  await text(page, '拿货日记').click();
  await expect(text(page, '777件')).toBeVisible();
  testControl.set('vx-mp-shopList', { refuse: '平台维护中', times: 1 });
  await text(page, '上游').click();
  await text(page, '平台维护中').waitFor();
  // The platform has forgotten the session since.
  testControl.set('vx-mp-shopList', { refuse: '会话已失效，请重新登录', times: 1 });
  await text(page, '重新加载').click();
  await text(page, '锦绣服饰批发').click();
  await text(page, '关联供应商').click();
  await text(page, '广州沙河制衣').click();
  await expect(text(page, '广州沙河制衣')).toBeVisible();
  await button(page, '返回').last().click();
  await page.getByRole('button', { name: '看款' }).click();
  const row = page.getByRole('button').filter({ hasText: '锦绣服饰批发', visible: true });
  await expect(row).toContainText('已绑定');
  await row.click();
  await expect(page.getByText('4张图').filter({ visible: true }).first()).toBeVisible();
});

test('of pictures that are cut off half-way only the missing ones are fetched again', async ({
  page,
}) => {
  await login(page, buyer);
  await page.getByRole('button', { name: '一键下图' }).click();
  await page.getByText('4张图').filter({ visible: true }).first().click();
  const saved: string[] = [];
  page.on('download', (file) => saved.push(file.suggestedFilename()));
  let isCut = true;
  let asked = 0;
  await page.route(/doc\/stream\/.*!org/, (route) => {
    asked += 1;
    return isCut && asked % 2 === 0 ? route.abort() : route.continue();
  });
  await button(page, '全部保存到相册').click();
  await text(page, /^2张图片未能保存/).waitFor();
  isCut = false;
  await text(page, '重试').click();
  await expect.poll(() => saved.length).toBe(4);
  expect(new Set(saved).size).toBe(4);
});

test('who only buys from wholesalers is told at his home that he must upgrade', async ({
  page,
}) => {
  const data = { upgradeFlag: 2, upgradeMessage: '请升级后继续使用' };
  await page.route('**/api.do*', (route) =>
    route.request().postData()?.includes('vx-rofa-need-upgrade')
      ? route.fulfill({ json: { code: 0, data } })
      : route.continue(),
  );
  await login(page, buyer);
  await expect(text(page, data.upgradeMessage)).toBeVisible();
});
