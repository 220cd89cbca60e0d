import { records } from '../server/core/records/record';
import { withCheckDigit } from '../server/goods/withCheckDigit';
import { launchWithCamera } from './film';
import { filmOfLabels } from './filmOfLabels';
import { login } from './login';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const BESIDE = withCheckDigit('690000000001');
const HELD = withCheckDigit('690000000100');

test.use({
  launchOptions: launchWithCamera('labels', filmOfLabels({ [BESIDE]: 60, [HELD]: 390 })),
});

test('a label before the camera finds its goods; on the bill is the one that is held into the frame', async ({
  page,
  server,
}) => {
  expect(server.port).toBeGreaterThan(0);
  const [held, beside] = [HELD, BESIDE].map((barcode) => {
    const [{ tenantSpuId }] = records('dres_style_detail', { barcode }, boss);
    return records('dres_style', { id: tenantSpuId }, boss)[0].name as string;
  });
  const button = (name: string) =>
    page.getByRole('button', { name, exact: true }).filter({ visible: true });

  await login(page);
  await button('扫码').click();
  await expect(page.getByText(new RegExp(`${held}|${beside}`)).first()).toBeVisible();
  await button('返回').last().click();

  await button('新增 销售').click();
  await button('扫会员码').click();
  await button('扫码设置').click();
  await page.getByRole('switch', { name: '只识别框内的码' }).click();
  await button('返回').last().click();
  await button('返回').last().click();
  await button('扫码').click();
  await expect(page.getByText(/成功添加/)).toBeVisible();
  // The label stays where it is for some seconds of the film.
  const seconds = () =>
    page.locator('video').evaluate((film: HTMLVideoElement) => film.currentTime);
  const begin = await seconds();
  await expect.poll(seconds).toBeGreaterThan(begin + 4);
  await button('返回').last().click();
  const lines = page.getByTestId('bill-line').filter({ visible: true });
  await expect(lines).toHaveCount(1);
  await expect(page.getByText(held, { exact: true })).toBeVisible();
  await expect(page.getByText('合计1件')).toBeVisible();
});
