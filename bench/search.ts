import type { Locator } from '@playwright/test';
import { login } from '../e2e/login';
import { openLargeShop } from './shop/openLargeShop';

const PROCESSOR_SLOWDOWN = 4; // a shop's phone
const CODES = [...'ABCDEFGHKLMN'].map((letter) => `${letter}1100`);

const { page, close } = await openLargeShop();
// The login waits for the data of a small shop only.
await login(page).catch(() => undefined);
await page.getByText('同步完成').waitFor({ timeout: 120_000 });
const slowed = await page.context().newCDPSession(page);

/** The first letter has found something by the time the last ones are typed. */
async function timeToResult(field: Locator, code: string) {
  await field.fill(code[0]);
  await page.waitForTimeout(500);
  return page.evaluate(async (text) => {
    const start = performance.now();
    document.execCommand('insertText', false, text.slice(1));
    while (!document.querySelector('#root')?.textContent?.includes(text)) {
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - start;
  }, code);
}

async function measure(title: string, hint: string) {
  const field = page.getByPlaceholder(hint);
  await field.click();
  await timeToResult(field, 'A1101');
  await slowed.send('Emulation.setCPUThrottlingRate', { rate: PROCESSOR_SLOWDOWN });
  const times: number[] = [];
  for (const code of CODES) times.push(await timeToResult(field, code));
  await slowed.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  times.sort((a, b) => a - b);
  const median = times[CODES.length / 2].toFixed(0);
  // The longest part is drawing: the letter first, then the rows, of which most are taken away.
  console.log(`${title} after the last letter   ${median} ms   limit 100 ms`);
}

await page.getByRole('search').click();
await measure('home search ', '搜索货品、客户、功能');
await page.goBack();
await page.getByRole('button', { name: '新增 销售' }).click();
await page.getByRole('button', { name: '选择货品' }).click();
await measure('goods picker', '名称/款号/拼音');

await close();
