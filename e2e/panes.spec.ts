import type { Page } from '@playwright/test';
import { saveParam } from '../server/core/params';
import { records } from '../server/core/records/record';
import { testControl } from '../server/core/testControl';
import { demoLogins } from '../server/demo/seed';
import { login } from './login';
import { scan, scanFirst, scanInto } from './scan';
import { expect, test } from './shop';
import { stored } from './stored';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const left = (page: Page) => page.getByTestId('left').last();
const right = (page: Page) => page.getByTestId('right').last();
const alone = (page: Page) => page.getByTestId('over').last();

test('a record opens beside the search, another takes its place, and back leads the same way', async ({
  page,
}) => {
  await login(page);
  await page.getByRole('search').click();
  const field = page.getByPlaceholder('搜索货品、客户、功能');
  await field.fill('陈');
  const customers = page.getByText(/^139\d{8}$/).filter({ visible: true });
  await customers.nth(0).click();
  await expect(right(page).getByText('客户详情')).toBeVisible();
  await expect(left(page).getByPlaceholder('搜索货品、客户、功能')).toHaveValue('陈');
  await customers.nth(1).click();
  await expect(right(page).getByText('客户详情')).toBeVisible();
  await right(page).getByRole('button', { name: '返回' }).click();
  await expect(right(page).getByPlaceholder('搜索货品、客户、功能')).toHaveValue('陈');
  await right(page).getByRole('button', { name: '返回' }).click();
  const figures = alone(page).getByRole('switch', { name: '显示金额' });
  await expect(figures).toBeVisible();

  await alone(page).getByText('营销', { exact: true }).click();
  await expect(figures).toBeHidden();
  await button(page, 'AI中心').click();
  await expect(page.getByText('运营助手').filter({ visible: true })).toBeVisible();
  await button(page, '首页').click();
  await expect(figures).toBeVisible();
});

test('who only buys from wholesalers finds his home in rail and menu, and no till', async ({
  page,
}) => {
  await login(
    page,
    demoLogins.find(({ account }) => account === '13800000013'),
  );
  const rail = page.getByRole('navigation').filter({ visible: true }).getByRole('button');
  await expect(rail).toHaveText([/^$/, /首页$/, /扫一扫$/, /消息$/]);
  await button(page, '店铺菜单').click();
  await expect(button(page, '货品设置')).toHaveCount(0);
  await button(page, '看款').click();
  await expect(page.getByText('锦绣服饰批发').filter({ visible: true })).toBeVisible();
});

test('a bill and its goods share the window, and nothing unsaved is lost', async ({ page }) => {
  // Each colour and size is a row of its own.
  saveParam('shop', boss.shopId, 'merge_color_and_size', '0', boss);
  await login(page);
  await button(page, '新增 销售').click();
  await right(page).getByRole('checkbox').first().waitFor();
  // What is scanned now is for the bill.
  await expect(right(page).getByPlaceholder('名称/款号/拼音')).not.toBeFocused();
  const done = right(page).getByRole('button', { name: '完成' });
  await expect(done).toHaveCount(0);
  await right(page).getByRole('checkbox').first().click();
  await done.click();
  const line = page.getByTestId('bill-line').filter({ visible: true });
  await expect(line).toHaveCount(1);
  await expect(done).toHaveCount(0);

  await button(page, '快捷功能').click();
  await button(page, '新增客户').click();
  await expect(page.getByText('请先完成或取消当前开单')).toBeVisible();
  await button(page, '关闭').click();
  await button(page, '店铺菜单').click();
  await button(page, '退出登录').click();
  await expect(page.getByText('请先完成或取消当前开单')).toBeVisible();
  await page.keyboard.press('Escape');
  await button(page, '首页').click();
  await button(page, '继续编辑').click();

  await left(page).getByRole('button', { name: '选择客户' }).click();
  const search = page.getByPlaceholder('搜索姓名、手机号、备注');
  await search.fill('陈');
  for (const [width, height] of [
    [800, 1280],
    [500, 800],
    [1280, 800],
  ]) {
    await page.setViewportSize({ width, height });
    await expect(search).toHaveValue('陈');
  }
  await left(page).getByRole('button', { name: '返回' }).click();
  await expect(line).toHaveCount(1);
  await expect(right(page).getByRole('checkbox').first()).toBeVisible();
});

test('a line that was open when the application ended is open again, and the goods stand beside it', async ({
  page,
}) => {
  const [{ barcode }] = records('dres_style_detail', {}, boss);
  await login(page);
  await press(page, '新增 进货', '手工开单');
  await scanFirst(page, barcode);
  await left(page).getByTestId('bill-line').click();
  const number = left(page).getByRole('textbox', { name: '数量', exact: true });
  await number.fill('13');
  await number.press('Tab');
  await expect.poll(async () => (await stored(page)).replaceAll('\\', '')).toContain('"num":13,');
  await page.reload();
  await press(page, '新增 进货', '手工开单');
  await expect(number).toHaveValue('13');
  await expect(right(page).getByPlaceholder('名称/款号/拼音')).toBeVisible();
});

test('a sale is paid over its editor, and the next one begins beside the same goods', async ({
  page,
}) => {
  saveParam('shop', boss.shopId, 'merge_color_and_size', '0', boss);
  const sales = () => records('sale', { flag: 1 }, boss).length;
  const goods = right(page).getByRole('checkbox');
  await login(page);
  await button(page, '新增 销售').click();
  await right(page).getByPlaceholder('名称/款号/拼音').fill('K1008');
  const before = sales();

  // A part in cash by the keys of the page, the rest elsewhere. The goods ticked beside it come along.
  await goods.nth(0).click();
  await goods.nth(1).click();
  await button(page, '去收款').click();
  for (const key of ['5', '0', '0', '微信', '收款']) await button(page, key).click();
  await expect(page.getByText('现金 ¥500.00, 微信 ¥438.00')).toBeVisible();
  await button(page, '再开一单').click();
  await expect(right(page).getByPlaceholder('名称/款号/拼音')).toHaveValue('K1008');
  await expect(right(page).getByRole('checkbox', { checked: true })).toHaveCount(0);

  // Money that doesn't come brings the bill back.
  await goods.nth(0).click();
  await button(page, '去收款').click();
  await button(page, '扫码收款').click();
  await button(page, /^确认收款/).click();
  await expect(page.getByText('请用扫码枪扫描顾客的付款码')).toBeVisible();
  await button(page, '返回').last().click();
  await button(page, '返回').last().click();
  await expect(page.getByText(/已保存，扫码收款¥469.00未到账/)).toBeVisible();
  await button(page, '退回收银').click();
  await expect(left(page).getByTestId('due').filter({ visible: true })).toContainText('469.00');

  // A slow server gets one bill, however often one presses.
  await button(page, '去收款').click();
  testControl.set('vx-rofa-saveBill', { delayMs: 3000 });
  await expect(page.getByRole('textbox', { name: '现金' })).toBeFocused();
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  await button(page, '再开一单').click();
  await expect(goods.first()).toBeVisible();
  expect(sales()).toBe(before + 2);

  // The page with the vouchers and older bills goes on with what was entered over the editor.
  await goods.nth(0).click();
  await button(page, '去收款').click();
  await button(page, '抹零').click();
  // The panel opens at its button, not over the keys for the amounts.
  const keys = await button(page, '清空').first().boundingBox();
  const panel = await page.getByText('关闭', { exact: true }).last().boundingBox();
  expect(panel?.x).toBeGreaterThan((keys?.x ?? 0) + (keys?.width ?? 0));
  await page.keyboard.press('Escape');
  await button(page, '5').click();
  await button(page, '更多').click();
  await expect(right(page).getByRole('textbox', { name: '现金' })).toHaveValue('5');
});

test('a scanner and the keys do what they are meant for, wherever the cursor stands', async ({
  page,
}) => {
  const [first, second, third] = records('dres_style_detail', {}, boss);
  const line = page.getByTestId('bill-line').filter({ visible: true });
  const search = right(page).getByPlaceholder('名称/款号/拼音');
  const remark = left(page).getByPlaceholder('请输入备注');
  const howToStore = page.getByText('选择入库方式');
  await login(page);
  await button(page, '新增 进货').click();
  await expect(howToStore).toBeVisible();
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await expect(howToStore).toHaveCount(0);

  await button(page, '新增 销售').click();
  await search.fill('K1008');
  await scanInto(search, first.barcode);
  await expect(line).toHaveCount(1);
  await expect(search).toHaveValue('K1008');
  await search.press('Escape');
  await expect(search).not.toBeFocused();
  await remark.fill('周五来取');
  await scanInto(remark, second.barcode);
  await expect(line).toHaveCount(2);
  await page.keyboard.type('，要包装');
  await expect(remark).toHaveValue('周五来取，要包装');

  // Beside the list of customers the next piece is sold, too.
  await left(page).getByRole('button', { name: '选择客户' }).click();
  await expect(page.getByPlaceholder('搜索姓名、手机号、备注')).toBeVisible();
  await scan(page, third.barcode);
  await expect(right(page).getByText(/合计数量：\s*3件/)).toBeVisible();
  await left(page).getByRole('button', { name: '返回' }).click();
  await expect(line).toHaveCount(3);

  // What a question covers is out of reach.
  await left(page).getByRole('button', { name: '返回' }).click();
  const answers = page.getByRole('dialog').last().getByRole('button');
  await expect(answers).toHaveCount(2);
  for (const place of [0, 1, 0]) {
    await page.keyboard.press('Tab');
    await expect(answers.nth(place)).toBeFocused();
  }
  await page.keyboard.press('Enter');
  await button(page, '去收款').click();
  await expect(page.getByRole('textbox', { name: '现金' })).toBeFocused();
  await remark.evaluate((field: HTMLElement) => field.focus());
  await expect(remark).not.toBeFocused();
  await page.keyboard.press('Escape');
});

test('beside a delivery that is being counted each code goes where the finger was last', async ({
  page,
}) => {
  const { billDetails } = records('transfer', { shopId: 12, otherShopId: 11 }, boss).find(
    ({ totalNum }) => totalNum === 2,
  ) ?? { billDetails: [] };
  const codes = records('dres_style_detail', {}, boss);
  const [sent] = billDetails.flatMap(
    ({ tenantSpuId, colorId, sizeId }: (typeof codes)[0]) =>
      codes.find(
        (sku) =>
          sku.tenantSpuId === tenantSpuId && sku.colorId === colorId && sku.sizeId === sizeId,
      ) ?? [],
  );
  await login(page);
  await button(page, '新增 销售').click();
  await expect(page.getByText('扫描条码或选择货品')).toBeVisible();
  await page.getByRole('search').click();
  await page.getByPlaceholder('搜索货品、客户、功能').fill('调拨');
  await button(page, '调拨').first().click();
  await page.getByText('调拨入库', { exact: true }).filter({ visible: true }).click();
  await page.getByTestId('shop-bill').filter({ visible: true }).first().click();
  await button(page, '扫码验货').click();
  await expect(page.getByText('已清点 0 / 2')).toBeVisible();

  for (const num of [1, 2, 3]) {
    await right(page)
      .getByText(/^已清点/)
      .click();
    await scan(page, sent.barcode);
    await expect(page.getByText(`已清点 ${num} / 2`)).toBeVisible();
    await left(page).getByText(/^合计/).click();
    await scan(page, sent.barcode);
    await expect(left(page).getByText(`合计${num}件`)).toBeVisible();
  }
  await expect(page.getByText('已清点 3 / 2')).toBeVisible();
});

test('goods that are made beside a bill leave the ticked ones ticked, and are next on a purchase', async ({
  page,
}) => {
  saveParam('shop', boss.shopId, 'merge_color_and_size', '0', boss);
  const make = async (name: string) => {
    await right(page).getByRole('button', { name: '新增', exact: true }).click();
    await right(page).getByRole('textbox', { name: '名称', exact: true }).fill(name);
    await right(page).getByRole('switch', { name: '区分颜色尺码' }).uncheck();
    await button(page, '保存').click();
  };
  const ticked = right(page).getByRole('checkbox', { checked: true });
  await login(page);
  await button(page, '新增 销售').click();
  await right(page).getByRole('checkbox').first().click();
  await make('新款围巾');
  await expect(right(page).getByText('新款围巾')).toBeVisible();
  await expect(ticked).toHaveCount(1);
  await button(page, '首页').click();
  await button(page, '离开').click();

  await button(page, '新增 进货').click();
  await page.getByText('手工开单').click();
  await make('新款手套');
  await button(page, '用此货品继续进货').click();
  await expect(ticked).toHaveCount(1);
  await expect(ticked).toHaveAccessibleName(/新款手套/);
});

test('goods that are half typed beside a sale outlive it, and the next one is made beside them', async ({
  page,
}) => {
  const [{ barcode }] = records('dres_style_detail', {}, boss);
  const line = page.getByTestId('bill-line').filter({ visible: true });
  const name = right(page).getByRole('textbox', { name: '名称', exact: true });
  await login(page);
  await button(page, '新增 销售').click();
  await right(page).getByRole('button', { name: '新增', exact: true }).click();
  await name.fill('新款围巾');
  for (const next of ['再开一单', '完成']) {
    await scan(page, barcode);
    await expect(line).toHaveCount(1);
    await button(page, '去收款').click();
    await button(page, /^确认收款/).click();
    await button(page, next).click();
    await expect(line).toHaveCount(0);
    await expect(name).toHaveValue('新款围巾');
  }
  await expect(button(page, '新增 销售')).toBeVisible();
});

test('what is done to ticked rows covers them: beside it others could be ticked', async ({
  page,
}) => {
  const card = (name: string) =>
    page.getByText(name, { exact: true }).filter({ visible: true }).first();
  const boxes = page.getByRole('checkbox').filter({ visible: true });
  const choice = page.getByText('全选', { exact: true }).filter({ visible: true });
  await login(page);
  await card('销售').click();
  await right(page)
    .getByText(/^XS\d+$/)
    .first()
    .click();
  await button(page, '退货').click();
  await boxes.first().press('Space');
  await button(page, /^退货\(/).click();
  await expect(button(page, '确认退款')).toBeVisible();
  await expect(choice).toHaveCount(0);
  await button(page, '首页').click();

  await card('客户').click();
  await button(page, '批量').click();
  await boxes.first().click();
  await button(page, '批量操作').click();
  await button(page, '批量修改资料').click();
  await expect(page.getByText('未填写的项目保持客户原有资料不变')).toBeVisible();
  await expect(choice).toHaveCount(0);
});

test.describe('on a device that shows motion', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } });

  test('a picker comes over its page in a moment, and nobody waits for it', async ({ page }) => {
    const [{ userName }] = records('sc_user_cust', {}, boss);
    await login(page);
    await button(page, '新增 销售').click();
    const customer = left(page).getByRole('button', { name: '选择客户' });
    await customer.waitFor();
    const moved = await page.evaluateHandle(() => {
      const styles: (string | null)[] = [];
      const watch = { subtree: true, attributeFilter: ['style'], attributeOldValue: true };
      new MutationObserver((changes) => {
        for (const { oldValue } of changes) styles.push(oldValue);
      }).observe(document.body, watch);
      return styles;
    });
    await customer.click();
    await page.getByPlaceholder('搜索姓名、手机号、备注').fill(userName);
    await page.getByText(userName, { exact: true }).filter({ visible: true }).first().click();
    await expect(left(page).getByText(userName)).toBeVisible();
    const isSlide = (style: string | null) => /opacity.*translateX/.test(style ?? '');
    expect((await moved.jsonValue()).filter(isSlide)).not.toHaveLength(0);
  });
});

test('what a customer pays in beside his bill doesn’t cover it', async ({ page }) => {
  const [{ userName, mobile }] = records('sc_user_cust', {}, boss);
  await login(page);
  await button(page, '新增 销售').click();
  await left(page).getByRole('button', { name: '选择客户' }).click();
  await page.getByPlaceholder('搜索姓名、手机号、备注').fill(mobile);
  await page.getByText(userName, { exact: true }).filter({ visible: true }).click();
  await button(page, '充值').click();
  await right(page).getByRole('textbox', { name: '现金', exact: true }).fill('100');
  await button(page, '确认充值 ¥100.00').click();
  await expect(right(page).getByText('充值成功')).toBeVisible();
  await expect(left(page).getByRole('button', { name: '去收款' })).toBeVisible();
});

async function openTransfer(page: Page) {
  for (const name of ['货品', '货品列表', '调拨']) {
    await page.getByText(name, { exact: true }).filter({ visible: true }).first().click();
  }
  await button(page, '新增').click();
  await left(page).getByText('选择', { exact: true }).click();
  await page.getByText('万象城店', { exact: true }).filter({ visible: true }).last().click();
}

async function press(page: Page, ...names: (string | RegExp)[]) {
  for (const name of names) await button(page, name).last().click();
}

for (const [kind, open, ...pressed] of [
  ['sale', (page: Page) => press(page, '新增 销售'), '去收款', '微信', '收款'],
  ['purchase', (page: Page) => press(page, '新增 进货', '手工开单'), '去付款', /^确认付款/],
  ['transfer', openTransfer, '保存'],
  ['checkBill', (page: Page) => press(page, '快捷功能', '盘点', '快速盘点', '新增盘点单'), '保存'],
] as const) {
  test(`what is typed beside a bill and not confirmed is on it when it is saved: ${kind}`, async ({
    page,
  }) => {
    const [style] = records('dres_style', { priceBySku: 0, special: 0 }, boss);
    const [codeValue, ...sizes] = [style.colorIds, ...style.sizeIds.split(',')].map((ids) =>
      Number(ids.split(',')[0]),
    );
    const [{ codeName: color }] = records('sc_dict', { codeValue }, boss);
    const fill = async (num: string) => {
      await right(page).getByPlaceholder('名称/款号/拼音').fill(style.code);
      await right(page).getByRole('button', { name: style.code }).click();
      await right(page).getByRole('button', { name: color }).click();
      await right(page).getByRole('textbox', { name: '全部尺码' }).click();
      await page.keyboard.type(num);
    };
    await login(page);
    await open(page);
    await fill('2');
    await press(page, ...pressed);
    // For a moment the payment says it too, before the page of the saved bill takes its place.
    await expect(page.getByText('单据已保存').last()).toBeVisible();
    const totalNum = 2 * sizes.length;
    expect(records(kind, { totalNum }, boss)).toHaveLength(1);
    if (kind === 'transfer' || kind === 'checkBill') return;

    await press(page, '再开一单');
    await fill('3');
    await press(page, '挂单');
    await expect(right(page).getByPlaceholder('名称/款号/拼音')).toBeVisible();
    await expect(left(page).getByText('合计0件')).toBeVisible();
  });
}

test('what a style beside a sale was given is on it, and nobody loses it on his way home', async ({
  page,
}) => {
  const [bag] = records('dres_style', { code: 'N1001' }, boss);
  const [shirt] = records('dres_style', { priceBySku: 0, special: 0 }, boss);
  const [color] = records('sc_dict', { codeValue: Number(shirt.colorIds.split(',')[0]) }, boss);
  const openStyle = async ({ code = '' }: { code?: string }) => {
    await right(page).getByPlaceholder('名称/款号/拼音').fill(code);
    await right(page).getByRole('button', { name: code }).click();
  };
  const single = (kind: 'sale' | 'pend') =>
    records(kind, { totalNum: 1, totalMoney: bag.stdprice1 }, boss).length;
  await login(page);
  await press(page, '新增 销售');
  const before = [single('sale'), single('pend')];

  const takeOne = async () => {
    await openStyle(bag);
    await right(page).getByRole('button', { name: '均码 增加' }).click();
    await expect(right(page).getByRole('textbox', { name: '均码' })).toHaveValue('1');
  };
  await takeOne();
  await press(page, '去收款', '微信', '收款', '再开一单');
  expect(single('sale')).toBe(before[0] + 1);
  await takeOne();
  await press(page, '挂单');
  await expect.poll(() => single('pend')).toBe(before[1] + 1);

  // What was typed for several sizes is asked about.
  await openStyle(shirt);
  await right(page).getByRole('button', { name: color.codeName }).click();
  await right(page).getByRole('textbox', { name: '全部尺码' }).click();
  await page.keyboard.type('2');
  await press(page, '首页');
  await press(page, '继续编辑');
  await expect(right(page).getByRole('textbox', { name: 'M', exact: true })).toHaveValue('2');
});
