import { startVitest } from 'vitest/node';

// The tests' set-up gives Node the application's own saves code.
const vitest = await startVitest('test', [], {
  config: 'bench/vitest.config.mts',
  include: ['bench/saves/measure.ts'],
  disableConsoleIntercept: true,
  reporters: [{ onTestRunEnd: (_modules, errors) => errors.forEach(console.error) }],
  testTimeout: 600_000,
  watch: false,
});
await vitest.close();
