import type { Page } from '@playwright/test';
import { total } from '../server/core/records/ledger';
import { insert, records, update } from '../server/core/records/record';
import type { DeviceLab } from '../src/print/bluetooth/DeviceLab';
import { login } from './login';
import { scan } from './scan';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const PRINTER = '00:15:83:2A:61:01';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

const switchPrinter = (page: Page, isOn: boolean) =>
  page.evaluate((on) => {
    const { deviceLab } = globalThis as unknown as { deviceLab: DeviceLab };
    deviceLab.devices[0].isOn = on;
    if (!on) deviceLab.devices[0].drop();
  }, isOn);

test('an hour with a scanner, a printer that is off now and then, and a second device', async ({
  page: till,
  browser,
  contextOptions,
}) => {
  test.setTimeout(400_000);
  const other = await browser.newContext({
    ...contextOptions,
    viewport: { width: 1280, height: 800 },
  });
  const tablet = await other.newPage();
  const [template] = records('printTemplate', {}, boss);
  for (const { id } of records('printTemplate', {}, boss))
    update('printTemplate', id, { flag: -1 }, boss);
  const params = { ...JSON.parse(String(template.params)), name: '小票', printerMac: PRINTER };
  insert(
    'printTemplate',
    {
      clientDeviceNo: boss.shopId,
      scene: template.scene,
      connectTypeId: 1,
      printerTypeId: 270,
      params: JSON.stringify(params),
    },
    boss,
  );
  const [first, second] = records('dres_style_detail', {}, boss);
  const stockOf = ({ tenantSpuId, colorId, sizeId }: typeof first) =>
    total('stock', boss.shopId, tenantSpuId, colorId, sizeId);
  const before = [stockOf(first), stockOf(second)];
  const former = records('sale', { flag: 1 }, boss).length;

  for (const page of [till, tablet]) {
    await login(page);
    await page.goto('/?printers');
    await button(page, '新增 销售').click();
  }
  const isPrinted: boolean[] = [];
  for (const [page, isOn] of [
    [till, true],
    [tablet, true],
    [till, false],
    [tablet, true],
    [till, true],
    [tablet, false],
    [till, true],
  ] as const) {
    await expect(page.getByText('扫描条码或选择货品').filter({ visible: true })).toBeVisible();
    await switchPrinter(page, isOn);
    await scan(page, `${first.barcode} `, String(second.barcode), String(first.barcode));
    await expect(page.getByTestId('due').filter({ visible: true })).not.toHaveText(' ¥0.00');
    await expect(page.getByTestId('bill-line').filter({ visible: true })).toHaveCount(2);
    await button(page, '去收款').click();
    await button(page, /^确认收款/).click();
    await expect(button(page, '再开一单')).toBeVisible();
    await button(page, '打印').click();
    const sale = () => records('sale', { flag: 1 }, boss).at(-1);
    if (isOn) await expect.poll(() => sale()?.printFlag, { timeout: 60_000 }).toBe(1);
    else {
      await expect(page.getByText(/^蓝牙连接失败/)).toBeVisible({ timeout: 60_000 });
      await button(page, '确定').click();
    }
    isPrinted.push(isOn);
    await button(page, '再开一单').click();
  }
  const sales = records('sale', { flag: 1 }, boss).slice(former);
  expect(sales.map(({ printFlag }) => printFlag === 1)).toEqual(isPrinted);
  expect([stockOf(first), stockOf(second)]).toEqual([before[0] - 14, before[1] - 7]);

  await till.goto('/');
  await till.getByText('销售', { exact: true }).filter({ visible: true }).first().click();
  await button(till, '筛选').click();
  await till.getByText('未打印', { exact: true }).filter({ visible: true }).click();
  await button(till, '确定').click();
  const bills = till.getByTestId('history-bill').filter({ visible: true });
  for (const [place, sale] of sales.entries()) {
    await expect(bills.filter({ hasText: sale.billNo })).toHaveCount(isPrinted[place] ? 0 : 1);
  }
  await other.close();
});
