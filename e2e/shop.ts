import { copyFileSync, existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test as base } from '@playwright/test';
import { startServer } from '../server/main';

type Server = Awaited<ReturnType<typeof startServer>>;

/** Every test gets a demonstration shop of its own, and the page opens the application served by it. */
export const test = base.extend<{ server: Server }, { freshShop: string }>({
  freshShop: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names from this pattern
    async ({}, use) => {
      const folder = mkdtempSync(join(tmpdir(), 'quillo-'));
      const dbFile = join(folder, 'fresh.db');
      const server = await startServer({ port: 0, dbFile });
      await server.close();
      await use(dbFile);
      rmSync(folder, { recursive: true, force: true });
    },
    { scope: 'worker' },
  ],
  server: async ({ freshShop }, use, { testId }) => {
    const dbFile = `${freshShop}-${testId}`;
    copyFileSync(freshShop, dbFile);
    if (existsSync(`${freshShop}-wal`)) copyFileSync(`${freshShop}-wal`, `${dbFile}-wal`);
    const server = await startServer({
      port: 0,
      dbFile,
      staticDir: process.env.QUILLO_DIST ?? 'dist-test',
      testControl: true,
    });
    await use(server);
    await server.close();
  },
  baseURL: async ({ server }, use) => use(`http://localhost:${server.port}`),
});

export { expect } from '@playwright/test';
