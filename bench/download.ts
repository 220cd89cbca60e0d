import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { chromium } from '@playwright/test';
import { startServer } from '../server/main';

const PROCESSOR_SLOWDOWN = 4; // a shop's phone

const server = await startServer({ port: 0, dbFile: ':memory:', staticDir: 'dist' });
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM || undefined });
const page = await browser.newPage({ viewport: { width: 390, height: 844 }, locale: 'zh-CN' });
const slowed = await page.context().newCDPSession(page);
await slowed.send('Emulation.setCPUThrottlingRate', { rate: PROCESSOR_SLOWDOWN });

const loaded = new Set<string>();
page.on('request', (request) => loaded.add(new URL(request.url()).pathname));

async function timeToFirstScreen() {
  const start = performance.now();
  await page.goto(`http://localhost:${server.port}/`);
  await page.waitForFunction(() => document.querySelector('#root')?.textContent?.trim());
  return performance.now() - start;
}

const firstMs = await timeToFirstScreen();
await page.waitForLoadState('networkidle');

function files(folder: string): string[] {
  return readdirSync(folder).flatMap((name) => {
    const path = join(folder, name);
    return statSync(path).isDirectory() ? files(path) : [path];
  });
}
const bytes = files('dist')
  .filter((path) => loaded.has(`/${path.slice('dist/'.length)}`))
  .reduce((sum, path) => sum + brotliCompressSync(readFileSync(path)).length, 0);

const laterMs = await timeToFirstScreen();

console.log(`first download, compressed     ${(bytes / 1e6).toFixed(2)} MB   limit 1.5 MB`);
console.log(`first screen of the first start ${firstMs.toFixed(0)} ms`);
console.log(`first screen of a later start   ${laterMs.toFixed(0)} ms   limit 1000 ms`);

await browser.close();
await server.close();
