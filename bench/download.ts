import { existsSync, readFileSync } from 'node:fs';
import { brotliCompressSync } from 'node:zlib';
import { type ConsoleMessage, chromium } from '@playwright/test';
import { openLogin } from '../e2e/login';
import { startServer } from '../server/main';

const PROCESSOR_SLOWDOWN = 4; // a shop's phone

const server = await startServer({ port: 0, dbFile: ':memory:', staticDir: 'dist' });
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM || undefined });
const page = await browser.newPage({
  baseURL: `http://localhost:${server.port}`,
  viewport: { width: 390, height: 844 },
  locale: 'zh-CN',
});
page.setDefaultTimeout(60_000);
const slowed = await page.context().newCDPSession(page);
await slowed.send('Emulation.setCPUThrottlingRate', { rate: PROCESSOR_SLOWDOWN });

// The page tells the time itself: a question from outside would be compiled in it first, while it draws.
await page.addInitScript(() => {
  const screens = new Map([
    ['first', 'Quillo'],
    ['login', '获取验证码'],
  ]);
  new MutationObserver(() => {
    const text = document.querySelector('#root')?.textContent ?? '';
    for (const [name, word] of screens) {
      if (!text.includes(word)) continue;
      screens.delete(name);
      console.debug(`${name} ${performance.now()}`);
    }
  }).observe(document, { childList: true, subtree: true, characterData: true });
});

async function timeTo(screen: 'first' | 'login') {
  const isTold = (message: ConsoleMessage) => message.text().startsWith(`${screen} `);
  const [told] = await Promise.all([page.waitForEvent('console', isTold), page.goto('/')]);
  return Number(told.text().split(' ')[1]);
}

/** The median of some starts, each once the former one is at rest. */
async function laterTimeTo(screen: 'first' | 'login') {
  const times: number[] = [];
  for (let start = 0; start < 5; start += 1) {
    await page.waitForLoadState('networkidle');
    times.push(await timeTo(screen));
  }
  return times.sort((a, b) => a - b)[2].toFixed(0);
}

const firstMs = await timeTo('first');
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
const secondMs = await timeTo('first');
const laterMs = await laterTimeTo('first');
await openLogin(page);
const loginMs = await laterTimeTo('login');

console.log(`first download, compressed      ${megabytes(true)} MB   limit 0.36 MB`);
console.log(`what follows behind it           ${megabytes(false)} MB`);
console.log(`first screen of the first start  ${firstMs.toFixed(0)} ms`);
console.log(`first screen of the second start ${secondMs.toFixed(0)} ms`);
// Half of it is modules that set themselves up; left to their first use, they take as long all the same.
console.log(`first screen of a later start    ${laterMs} ms   limit 500 ms`);
console.log(`login page of a later start      ${loginMs} ms`);

await browser.close();
await server.close();
