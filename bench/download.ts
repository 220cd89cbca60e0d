import { existsSync, readFileSync } from 'node:fs';
import { brotliCompressSync } from 'node:zlib';
import { chromium } from '@playwright/test';
import { startServer } from '../server/main';

const PROCESSOR_SLOWDOWN = 4; // a shop's phone

const server = await startServer({ port: 0, dbFile: ':memory:', staticDir: 'dist' });
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM || undefined });
const page = await browser.newPage({ viewport: { width: 390, height: 844 }, locale: 'zh-CN' });
const slowed = await page.context().newCDPSession(page);
await slowed.send('Emulation.setCPUThrottlingRate', { rate: PROCESSOR_SLOWDOWN });

async function timeToFirstScreen() {
  const start = performance.now();
  await page.goto(`http://localhost:${server.port}/`);
  await page.waitForFunction(() => document.querySelector('#root')?.textContent?.trim());
  return performance.now() - start;
}

const firstMs = await timeToFirstScreen();
await page.waitForLoadState('networkidle');

/** What the first screen needs, and what comes behind it while one reads. */
const files = await page.evaluate(() => {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return performance.getEntriesByType('resource').map(({ name, startTime }) => ({
    path: new URL(name).pathname,
    isNeeded: startTime < start.loadEventStart,
  }));
});
const megabytes = (isNeeded: boolean) => {
  const paths = files.filter((file) => file.isNeeded === isNeeded).map(({ path }) => `dist${path}`);
  const stored = [...new Set(paths)].filter((path) => existsSync(path));
  const sizes = stored.map((path) => brotliCompressSync(readFileSync(path)).length);
  return (sizes.reduce((sum, size) => sum + size, 0) / 1e6).toFixed(2);
};

/** Browsers keep the compiled code of the second start: a shop's tablet starts like the third. */
const secondMs = await timeToFirstScreen();
const laterTimes: number[] = [];
for (let start = 0; start < 5; start += 1) {
  await page.waitForLoadState('networkidle');
  laterTimes.push(await timeToFirstScreen());
}
const [, , laterMs] = laterTimes.sort((a, b) => a - b);

console.log(`first download, compressed      ${megabytes(true)} MB   limit 0.7 MB`);
console.log(`what follows behind it           ${megabytes(false)} MB`);
console.log(`first screen of the first start  ${firstMs.toFixed(0)} ms`);
console.log(`first screen of the second start ${secondMs.toFixed(0)} ms`);
// What is left is React, the navigation and the styles of the controls, which each start sets up anew.
console.log(`first screen of a later start    ${laterMs.toFixed(0)} ms   limit 500 ms`);

await browser.close();
await server.close();
