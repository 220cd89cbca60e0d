import { login } from '../e2e/login';
import { openLargeShop } from './shop/openLargeShop';

const ORDERS = ['最早到期', '最新上市'];

const { page, close } = await openLargeShop({ styles: 10_000 });
// The login waits for the data of a small shop only.
await login(page).catch(() => undefined);
await page.getByText('同步完成').waitFor({ timeout: 300_000 });
await page.getByText('货品', { exact: true }).filter({ visible: true }).last().click();
const rows = page.getByRole('button', { name: /进销存$/ }).filter({ visible: true });
await rows.first().waitFor();

const times: number[] = [];
for (let run = 0; run < 8; run += 1) {
  const [next, current] = run % 2 ? [...ORDERS].reverse() : ORDERS;
  // Two presses within a second count as one.
  await page.waitForTimeout(1100);
  await page.getByText(current, { exact: true }).filter({ visible: true }).first().click();
  await page.waitForTimeout(1100);
  const option = page.getByText(next, { exact: true }).filter({ visible: true }).last();
  const former = (await rows.first().getAttribute('aria-label')) ?? '';
  const time = await option.evaluate(async (element, label) => {
    const start = performance.now();
    (element as HTMLElement).click();
    while (document.querySelector(`[aria-label="${label}"]`)) {
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - start;
  }, former);
  times.push(time);
}
const median = times.sort((a, b) => a - b)[4].toFixed(0);
console.log(`10,000 styles in another order, with sums   ${median} ms   limit 300 ms`);

const longest = await page.evaluate(async () => {
  const first = document.querySelector('[aria-label$="进销存"]');
  let list = first?.parentElement;
  while (list && list.scrollHeight <= list.clientHeight + 50) list = list.parentElement;
  let most = 0;
  let last = performance.now();
  for (const end = last + 5000; last < end; ) {
    list?.scrollBy(0, 60);
    await new Promise(requestAnimationFrame);
    const now = performance.now();
    most = Math.max(most, now - last);
    last = now;
  }
  return most;
});
// Two more cards at a time: about half of a stop draws them, the other half is the browser's own layout
// and painting. A machine that is busy with other things lengthens both.
console.log(`longest stop while scrolling them   ${longest.toFixed(0)} ms   limit 50 ms`);

await close();
