import { mkdirSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { login } from './login';
import { expect, test } from './shop';

const [WIDTH, HEIGHT] = [320, 240];

/** What the camera sees: a red dress fills the picture. */
function filmOfRed() {
  const folder = join(tmpdir(), 'quillo-films');
  mkdirSync(folder, { recursive: true });
  const file = join(folder, 'red.y4m');
  const pixels = WIDTH * HEIGHT;
  const [luma, blue, red] = [82, 100, 215].map((value, plane) =>
    Buffer.alloc(plane ? pixels / 4 : pixels, value),
  );
  const head = `YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 Ip A1:1 C420jpeg\n`;
  writeFileSync(
    file,
    Buffer.concat([head, 'FRAME\n', luma, blue, red].map((part) => Buffer.from(part))),
  );
  return file;
}

test.use({
  launchOptions: {
    executablePath: process.env.CHROMIUM || undefined,
    args: [
      '--disable-gpu',
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${filmOfRed()}`,
    ],
  },
});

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
