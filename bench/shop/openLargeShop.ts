import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { endQuestions } from '../../e2e/shop';
import { startServer } from '../../server/main';

/** A phone's page before a shop whose 5,000 styles have 100,000 colours and sizes. */
export async function openLargeShop({ styles = 5000 } = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'quillo-'));
  const dbFile = join(folder, 'large.db');
  execFileSync(
    'npx',
    [
      'tsx',
      'server/demo/seed.ts',
      '--styles',
      String(styles),
      '--customers',
      '3000',
      '--sales',
      '0',
    ],
    { env: { ...process.env, DB: dbFile }, stdio: 'inherit' },
  );
  const server = await startServer({
    port: 0,
    dbFile,
    staticDir: process.env.QUILLO_DIST ?? 'dist',
  });
  endQuestions();
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM || undefined });
  const page = await browser.newPage({
    baseURL: `http://localhost:${server.port}`,
    viewport: { width: 390, height: 844 },
    locale: 'zh-CN',
  });
  async function close() {
    await browser.close();
    await server.close();
    rmSync(folder, { recursive: true });
  }
  return { browser, page, close };
}
