import { parseArgs } from 'node:util';
import { exportApp } from './exportWeb.mjs';
import { installPackages } from './install.mjs';

const { values } = parseArgs({
  options: {
    reset: { type: 'boolean' },
    port: { type: 'string', default: process.env.PORT ?? '4000' },
  },
});
const dbFile = process.env.DB ?? '.data/shop.db';

installPackages();
exportApp();

const { tsImport } = await import('tsx/esm/api');
const { startServer } = await tsImport('../server/main.ts', import.meta.url);
const { demoLogins } = await tsImport('../server/seed.ts', import.meta.url);

try {
  const { port } = await startServer({
    port: Number(values.port),
    dbFile,
    staticDir: 'dist',
    reset: values.reset,
  });
  console.log(`\n  Quillo:  http://localhost:${port}\n`);
  for (const { who, account, password } of demoLogins) {
    console.log(`  ${who.padEnd(10)} ${account}  password ${password}`);
  }
  console.log('\n  Ctrl+C ends it; what was saved stays.');
} catch (error) {
  if (error.code !== 'EADDRINUSE') throw error;
  console.error(`Port ${values.port} is in use. Choose another one: npm start -- --port 4001`);
  process.exit(1);
}
