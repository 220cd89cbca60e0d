import { login } from './login';
import { expect, test } from './shop';

test.use({
  isOpen: true,
  ignoreHTTPSErrors: true,
  launchOptions: {
    executablePath: process.env.CHROMIUM || undefined,
    args: ['--disable-gpu', '--host-resolver-rules=MAP shop.test 127.0.0.1'],
  },
});

test('another device of the network has the shop in its browser: goods, pictures, camera', async ({
  page,
}) => {
  const refused: string[] = [];
  page.on('requestfailed', (request) => refused.push(request.url()));
  await login(page);
  await page.getByText('货品', { exact: true }).first().click();
  const picture = page.locator('img[src*="/doc/stream/"]').first();
  await expect(picture).toBeVisible();
  expect(await picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(
    0,
  );
  expect(await page.evaluate(() => Boolean(navigator.mediaDevices))).toBe(true);
  expect(refused.filter((url) => url.startsWith('http:'))).toEqual([]);
});
