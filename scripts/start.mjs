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
const {
  startServer,
  demoLogins,
  demoSecurityCode,
  devicesPath,
  paperPath,
  PRINT_PORT,
  sampleCardsPath,
  wholesalerPath,
} = await tsImport('../server/main.ts', import.meta.url);

try {
  const server = await startServer({
    port: Number(values.port),
    dbFile,
    staticDir: 'dist',
    reset: values.reset,
    printPort: PRINT_PORT,
  });
  console.log(`\n  Quillo:  http://localhost:${server.port}\n`);
  for (const { who, account, password } of demoLogins) {
    console.log(`  ${who.padEnd(10)} ${account}  password ${password}`);
  }
  console.log(`\n  Money is given back with the security code ${demoSecurityCode}.`);
  console.log(
    `  The shop's cloud printers and scanners: http://localhost:${server.port}${devicesPath}`,
  );
  console.log(`  What the shop prints: http://localhost:${server.port}${paperPath}`);
  console.log(`  Be the shop's wholesaler: http://localhost:${server.port}${wholesalerPath}`);
  console.log(
    `  Cards to apply for online payment: http://localhost:${server.port}${sampleCardsPath}`,
  );
  console.log('\n  Ctrl+C ends it; what was saved stays.');
  for (const signal of ['SIGINT', 'SIGTERM']) {
    process.once(signal, () => server.close().then(() => process.exit()));
  }
} catch (error) {
  const isTaken = error.code === 'EADDRINUSE';
  const advice = `Port ${values.port} is in use. Choose another one: npm start -- --port 4001`;
  console.error(isTaken ? advice : error.message);
  process.exit(1);
}
