import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { test as base } from '@playwright/test';
import { copyDemoShop } from '../server/demoShop';
import { startServer } from '../server/main';

type Server = Awaited<ReturnType<typeof startServer>>;

/** Every test gets a demonstration shop of its own, and the page opens the application served by it. */
export const test = base.extend<{ server: Server }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names from this pattern
  server: async ({}, use, { project }) => {
    // This folder is emptied when a run begins.
    const dbFile = copyDemoShop(join(project.outputDir, 'shops'));
    const server = await startServer({
      port: 0,
      dbFile,
      staticDir: process.env.QUILLO_DIST ?? 'dist-test',
      testControl: true,
    });
    await use(server);
    await server.close();
    rmSync(dbFile);
  },
  baseURL: async ({ server }, use) => use(`http://localhost:${server.port}`),
});

export { expect } from '@playwright/test';
