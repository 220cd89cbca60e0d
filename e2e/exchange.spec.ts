import type { Page } from '@playwright/test';
import type { Form } from '../server/core/people/session';
import { dateText, records, update } from '../server/core/records/record';
import { demoLogins } from '../server/demo/seed';
import { logIn } from '../server/testShop';
import { login } from './login';
import { scan } from './scan';
import { expect, test } from './shop';

const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const CLERK = demoLogins[2];

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const text = (page: Page, words: string | RegExp) =>
  page.getByText(words, { exact: true }).filter({ visible: true });
const due = (page: Page) => page.getByTestId('due').filter({ visible: true });

/** Goods at these prices, each with the code of one size. */
function goodsAt(...prices: number[]) {
  const codes = records('dres_style_detail', {}, OWNER).filter(({ barcode }) => barcode);
  const styles = [...new Map(codes.map((code) => [code.tenantSpuId, code])).values()];
  return prices.map((price, place) => {
    const sku = styles[place];
    const plain = { stdprice1: price, priceBySku: 0, special: 0 };
    update('dres_style', sku.tenantSpuId, plain, OWNER);
    return { ...sku, price };
  });
}

/** Somebody without a name has bought a shirt for 59.95. By now it is 30% off, and so are other goods. */
function sellShirt([shirt, ...others]: ReturnType<typeof goodsAt>) {
  const { ask, record } = logIn();
  const { tenantSpuId, colorId, sizeId, price } = shirt;
  const accounts: Form[] = ask('vx-fin-acct-list-by-tenantReal', { shopId: record.shopId }).rows;
  const accountId = accounts.find(({ name }) => name === '现金')?.id;
  const { val: id } = ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'a shirt', shopId: record.shopId, proDate: dateText(), totalMoney: price },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price, realPrice: price, money: price }],
    payways: [{ typeId: 1, accountId, money: price, payFlag: 1, tallyType: 1 }],
    fin: {},
  });
  ask('vx-act-timeLimitDiscountAct-save', {
    actName: '周末7折',
    shopIds: '-1',
    spuRange: 3,
    spuList: [shirt, ...others].map((goods) => {
      return { spuId: goods.tenantSpuId, execVal: { execType: 1, execNum: 7 } };
    }),
    startDate: `${dateText()} 00:00:00`,
    endDate: `${dateText()} 23:59:59`,
  });
  const { billNo } = ask('vx-rofa-sales-bill-list', { ids: id }).rows[0];
  return { id, billNo };
}

test('a receipt pays for other goods what was paid for its own, once, at a clerk’s till', async ({
  page,
}) => {
  const [shirt, cheaper, dearer] = goodsAt(59.95, 79.99, 65);
  const { id, billNo } = sellShirt([shirt, cheaper]);
  await login(page, CLERK);
  await text(page, '销售').first().click();
  await page.getByTestId('history-bill').filter({ hasText: billNo }).click();
  await button(page, '退换货').click();
  await expect(due(page)).toContainText('59.95');

  // 59.95 less 55.99 is for a colleague to pay out.
  await scan(page, cheaper.barcode);
  await expect(due(page)).toContainText('3.96');
  await button(page, '去退款').click();
  await expect(button(page, '取消')).toBeVisible();
  await button(page, '取消').click();

  await page.getByTestId('bill-line').filter({ visible: true }).first().click();
  await page.getByRole('textbox', { name: '数量' }).filter({ visible: true }).fill('0');
  await button(page, '确定').click();
  await scan(page, dearer.barcode);
  await expect(due(page)).toContainText('5.05');
  await button(page, '去收款').click();
  await button(page, /^确认收款/).click();
  await expect(text(page, '换货成功')).toBeVisible();
  const { details, canRefund } = logIn().ask('vx-rofa-getBillFull', { id });
  expect([details[0].returnNum, canRefund]).toEqual([1, false]);
});
