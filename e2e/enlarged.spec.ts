import type { Page } from '@playwright/test';
import { type Rec, records } from '../server/core/records/record';
import type { Kind } from '../server/core/records/recordFields';
import { login } from './login';
import { navigationOf } from './navigationOf';
import { pageParams } from './routes';
import { scanFirst } from './scan';
import { expect, test } from './shop';
import { textFaults } from './textFaults';

/**
 * Many shopkeepers have the letters of their phone enlarged, which leaves less room for them. On the pages of a
 * till's day no figure, question or button may be cut by it or lie outside the window.
 */
const PHONE = { width: 390, height: 844 };
const softly = expect.configure({ soft: true, timeout: 20_000 });
const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/** Each with what it shows once it is there. */
const PAGES = {
  SaleBillDetailsV2Screen: '应收',
  BillHistoryScreen: '单数',
  OrderDetailsScreen: '订单状态',
  OrderDeliveryScreen: '本次发货',
  GoodsIndexScreen: '库存成本',
  GoodsDetailsScreen: '进货价',
  CustomerDetailsV2Screen: '消费指标',
  CollectionV2Screen: '优惠金额',
  RechargeV2Screen: '赠送积分',
  PurchaseDetailsScreen: '应付金额',
  CheckSummaryScreen: '盘盈',
  ProfitStatScreen: '毛利率',
  MarketSumScreen: '销售单数',
  IncomeExpensesScreen: '全部类型',
  MyAccountScreen: '新增账户',
  ClerkPerformanceScreen: '业绩排行',
  DiaryScreen: '销售走势',
};

/** What can be searched for is told as far as there is room. */
const HINTS = /^hint: |搜索货品、客户、功能/;

/** What somebody has named himself may be cut. */
function ownNames() {
  const namesOf = <K extends Kind>(kind: K, ...fields: (keyof Rec<K>)[]) =>
    records(kind, {}, BOSS).flatMap((record) => fields.map((field) => String(record[field] ?? '')));
  const names = [
    ...namesOf('dres_style', 'name'),
    ...namesOf('sc_user_cust', 'userName', 'rem', 'address'),
    ...namesOf('sc_org_supp', 'name'),
    ...namesOf('hr_staff', 'userName'),
    ...namesOf('shop', 'name'),
    ...namesOf('account', 'name'),
  ];
  return [...new Set(names)].filter((name) => name.length > 1 && /\p{L}/u.test(name));
}

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).filter({ visible: true }).first();

for (const percent of [130, 150]) {
  test.describe(`letters of ${percent} %`, () => {
    const viewport = {
      width: Math.round((PHONE.width * 100) / percent),
      height: Math.round((PHONE.height * 100) / percent),
    };
    test.use({ viewport });

    test(`all of a till’s day can be read with letters of ${percent} %`, async ({ page }) => {
      await login(page);
      const names = ownNames();
      const look = async (where: string) => {
        await expect(page.getByRole('progressbar').filter({ visible: true })).toHaveCount(0);
        const faults = async () =>
          (await textFaults(page, names)).filter((fault) => !HINTS.test(fault));
        await softly.poll(faults, { message: where }).toEqual([]);
        const needed = await page.evaluate(() => document.documentElement.scrollWidth);
        softly(needed, where).toBe(viewport.width);
      };

      await look('home');
      await button(page, '新增 销售').click();
      await button(page, '选择货品').click();
      await page
        .getByText(/^零售价/)
        .filter({ visible: true })
        .first()
        .click();
      const { x = 0, width = 0 } = (await button(page, /增加$/).boundingBox()) ?? {};
      softly(x + width).toBeLessThan(viewport.width);
      await look('quantities');
      await button(page, '返回').click();
      await button(page, '返回').click();
      const goods = records('dres_style_detail', {}, BOSS);
      await scanFirst(page, ...goods.slice(0, 6).map(({ barcode }) => String(barcode)));
      await look('sale');
      await button(page, '去收款').click();
      await expect(button(page, /^确认收款/)).toBeVisible();
      await look('payment');
      await button(page, '找零').click();
      await look('change');
      await button(page, '取消').click();
      await button(page, /^确认收款/).click();
      await expect(page.getByText('销售成功').first()).toBeVisible();
      await look('saved');

      const pages = await navigationOf(page);
      const params = pageParams();
      for (const [name, shows] of Object.entries(PAGES)) {
        await pages.evaluate((navigation, to) => navigation.navigate(...to), [
          name,
          params[name],
        ] as const);
        await expect(page.getByText(shows).filter({ visible: true }).first()).toBeVisible();
        await look(name);
      }
      await pages.evaluate((navigation, to) => navigation.navigate(...to), [
        'SaleBillDetailsV2Screen',
        params.SaleBillDetailsV2Screen,
      ] as const);
      await button(page, /^退货$/).click();
      await expect(page.getByText('选择退货货品')).toBeVisible();
      await look('return');
    });
  });
}
