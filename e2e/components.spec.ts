import { transaction } from '../server/core/records/db';
import { insert, records } from '../server/core/records/record';
import { testControl } from '../server/core/testControl';
import { demoLogins } from '../server/demo/seed';
import { placeOf } from './placeOf';
import { expect, test } from './shop';

test('five thousand goods are searched, filtered, paged and refreshed', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const [style] = records('dres_style', {}, boss);
  const add = (number: number) =>
    insert(
      'dres_style',
      {
        ...style,
        id: undefined,
        name: `批量货品${number}`,
        code: `PL${number}`,
        stdprice1: number,
      },
      boss,
    );
  transaction(() => {
    for (let number = 1; number <= 5000; number += 1) add(number);
  });

  await page.goto('/?gallery=goods');
  await page.getByLabel('密码').fill(demoLogins[0].password);
  await page.getByText('登录', { exact: true }).click();
  await page.getByText('最新上市').click();
  await page.getByText('价格从低到高').click();
  await page.getByLabel('货号、名称').fill('批量货品');
  await expect(page.getByTestId('total')).toHaveText('共5000款');
  await expect(page.getByText('批量货品1', { exact: true })).toBeVisible();

  // The third page fails, and comes when the end is reached again.
  // Less than a screen at a time: what is passed over isn't drawn any more.
  const scrollTo = (text: string) =>
    expect(async () => {
      await page.mouse.move(200, 500);
      await page.mouse.wheel(0, 400);
      await expect(page.getByText(text, { exact: true })).toBeVisible({ timeout: 300 });
    }).toPass({ intervals: [50] });
  await scrollTo('批量货品21');
  testControl.set('vx-dres-spu-list', { refuse: '服务器忙，请稍后再试', times: 1 });
  await scrollTo('服务器忙，请稍后再试');
  await page.getByText('确定', { exact: true }).click();
  await page.mouse.wheel(0, -1500);
  await scrollTo('批量货品60');

  await page.getByText('筛选', { exact: true }).click();
  await page.getByLabel('零售价 min').fill('4001');
  await page.getByText('确定', { exact: true }).click();
  await expect(page.getByTestId('total')).toHaveText('共1000款');
  // Only a list that stands at its top can be pulled.
  await expect(page.getByText('批量货品4001', { exact: true })).toBeInViewport();

  add(6000);
  await page.mouse.move(200, 300);
  await page.mouse.down();
  await page.mouse.move(200, 600, { steps: 10 });
  await page.mouse.up();
  await expect(page.getByTestId('total')).toHaveText('共1001款');
});

test('the filter panel keeps edits while a page chooses for it, and refuses a wrong range', async ({
  page,
}) => {
  await page.goto('/?gallery=filters');
  await page.getByText('筛选', { exact: true }).click();
  const confirm = page.getByText('确定', { exact: true }).last();
  await page.getByText('近7天').click();
  await page.getByText('已完成').click();
  await page.getByLabel('积分 min').fill('50');
  await page.getByLabel('积分 max').fill('20');
  await confirm.click();
  await expect(page.getByText('最大值必须大于等于最小值')).toBeVisible();
  await expect(page.getByLabel('积分 max')).toHaveValue('');

  await page.getByLabel('品牌', { exact: true }).click();
  await page.getByText('木棉').click();
  await expect(page.getByLabel('积分 min')).toHaveValue('50');
  // A second tap finds the panel closed and must not leave the screen below.
  await confirm.dblclick();
  await expect(page.getByTestId('result')).toContainText('"series":2,"state":[3]');
  await expect(page.getByTestId('result')).toContainText('"min":"50"');
});

test('a choice below the filter bar is written and told', async ({ page }) => {
  await page.goto('/?gallery=filters');
  const result = page.getByTestId('result');
  await page.getByText('全部分类').click();
  await page.getByText('上装').click();
  await page.getByText('短袖衬衫').click();
  await expect(result).toHaveText('{"key":"class","currentSelectedKey":"111"}');

  await page.getByText('全部时间').click();
  await page.getByText('按时间段').click();
  await page.getByText('15', { exact: true }).first().click();
  await page.getByText('8', { exact: true }).first().click();
  await expect(result).toContainText(/start.*-08.*end.*-15/);
  await page.getByText(/-15$/).last().click();
  await page.getByText('全部时间').click();
  await expect(result).toHaveText('{"key":"dateRange"}');
  await expect(page.getByText('全部时间')).toBeVisible();

  await page.getByText('全部门店').first().click();
  await page.getByTestId('filter-mask').click();
  await expect(page.getByText('滨江店')).toBeHidden();
});

test('a save takes over what was typed last', async ({ page }) => {
  await page.goto('/?gallery=forms');
  await page.getByLabel('零售价').fill('3.456');
  await page.getByLabel('初始库存').pressSequentially('12.5');
  await page.getByText('保存', { exact: true }).tap();
  await expect(page.getByTestId('saved')).toHaveText('亚麻短袖衬衫 3.46 12');
});

test('pictures open full screen, grow under a double tap and are saved', async ({ page }) => {
  await page.goto('/?gallery=pictures');
  await page.getByLabel('查看图片').first().click();
  await expect(page.getByText('1 / 5')).toBeVisible();
  const picture = page.locator('img').filter({ visible: true }).first();
  const width = async () => (await picture.boundingBox())?.width;
  await page.mouse.dblclick(200, 400);
  await expect.poll(width).toBe(4 * 390);
  await page.mouse.dblclick(200, 400);
  await expect.poll(width).toBe(390);
  await page.getByLabel('选择', { exact: true }).first().click();
  await page.getByLabel('查看全部').click();
  const download = page.waitForEvent('download');
  await page.getByText('保存到相册(1)').click();
  await download;
  await expect(page.getByText('已保存到相册')).toBeVisible();
});

test.describe('on a tall screen', () => {
  test.use({ viewport: { width: 1024, height: 1366 } });

  test('a page that leaves room is followed by the next', async ({ page }) => {
    await page.goto('/?gallery=lists');
    await expect(page.getByText('XS202612220030')).toBeVisible();
  });
});

test('the keyboard reaches buttons behind a row only while they show', async ({ page }) => {
  await page.goto('/?gallery=lists');
  await page.getByText('滑动', { exact: true }).click();
  const visited = async (presses: number) => {
    const names: string[] = [];
    for (let n = 0; n < presses; n += 1) {
      await page.keyboard.press('Tab');
      names.push(await page.evaluate(() => document.activeElement?.textContent ?? ''));
    }
    return names.join();
  };
  const rows = await visited(3);
  expect(rows).toContain('陈思远');
  expect(rows).not.toContain('停用');

  const { y } = await placeOf(page.getByText('林晓'));
  const swipe = async () => {
    await page.mouse.move(340, y);
    await page.mouse.down();
    await page.mouse.move(120, y, { steps: 10 });
    await page.mouse.up();
  };
  const disable = page.getByText('停用', { exact: true });
  await swipe();
  await expect(disable).toBeInViewport({ ratio: 1 });
  await page.mouse.click(100, y);
  await expect(disable).toBeHidden();
  await swipe();
  await disable.click();
  await expect(page.getByRole('status')).toHaveText('停用');
});

test('a quick push doesn’t move a row to where it uncovers nothing', async ({ page }) => {
  await page.goto('/?gallery=lists');
  await page.getByText('滑动', { exact: true }).click();
  const name = page.getByText('林晓');
  const { x, y } = await placeOf(name);
  const places = name.evaluate(async (element) => {
    const seen = new Set<number>();
    const end = performance.now() + 2000;
    while (performance.now() < end) {
      await new Promise(requestAnimationFrame);
      seen.add(element.getBoundingClientRect().x);
    }
    return [...seen];
  });
  await page.mouse.move(60, y);
  await page.mouse.down();
  await page.mouse.move(300, y, { steps: 4 });
  await page.mouse.up();
  expect(await places).toEqual([x]);
});
