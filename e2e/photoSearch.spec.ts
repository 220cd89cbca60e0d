import { launchWithCamera } from './film';
import { login } from './login';
import { expect, test } from './shop';

// A red dress fills the picture.
const dress = { width: 320, height: 240, luma: 82, blue: 100, red: 215 };
test.use({ launchOptions: launchWithCamera('red', dress) });

test('the camera held at a red garment brings the shop’s red ones, and one of them is sold', async ({
  page,
}) => {
  const button = (name: string | RegExp) =>
    page.getByRole('button', { name, exact: true }).filter({ visible: true });
  await login(page);
  await button('新增 销售').click();
  await button('拍照找货').click();
  // The first frames of a camera are black.
  await expect(async () => {
    await button('拍照').click();
    await expect(page.getByText('识别结果')).toBeVisible();
    const isRed = await button(/碎花收腰连衣裙/).isVisible();
    if (!isRed) await button('关闭').click();
    expect(isRed).toBe(true);
  }).toPass();
  await button(/碎花收腰连衣裙/).click();
  await page.getByText('砖红', { exact: true }).filter({ visible: true }).click();
  await button(/增加$/).first().click();
  await button('确定').click();
  await button('返回').last().click();
  const line = page.getByTestId('bill-line').filter({ visible: true });
  await expect(line).toContainText('砖红');
});
