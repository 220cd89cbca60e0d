import type { Page } from '@playwright/test';
import { expect, test } from './shop';

/** A photo of 3000 × 1500. */
async function takePhoto(page: Page) {
  const address = await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    canvas.width = 3000;
    canvas.height = 1500;
    return canvas.toDataURL('image/jpeg');
  });
  return Buffer.from(address.split(',')[1], 'base64');
}

test('photos come as many and as large as wanted, and a view becomes a picture', async ({
  page,
}) => {
  await page.goto('/?gallery=device');
  const results = page.getByLabel('结果').locator('img');
  const sizes = () =>
    results.evaluateAll((all) =>
      all.map((image) => {
        const { naturalWidth, naturalHeight } = image as HTMLImageElement;
        return [naturalWidth, naturalHeight];
      }),
    );
  const buffer = await takePhoto(page);
  async function pick(button: string, count: number) {
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: button }).click();
    await (await chooser).setFiles(
      Array.from({ length: count }, (_, n) => ({
        name: `${n}.jpg`,
        mimeType: 'image/jpeg',
        buffer,
      })),
    );
  }

  await pick('选择三张', 4);
  await expect.poll(sizes).toEqual(Array(3).fill([1080, 540]));
  await pick('裁剪为方形', 1);
  await expect.poll(sizes).toEqual([[300, 300]]);
  await page.getByRole('button', { name: '生成图片' }).click();
  await expect(results).toHaveAttribute('src', /^data:image\/png/);
});
