import { defineConfig, devices } from '@playwright/test';
import { makeMachineQuick } from '../server/quickMachine';

makeMachineQuick();

// The shop and its server are here. Its devices are a day behind for most of the time, and go by its clock.
process.env.TZ ||= 'Asia/Shanghai';
const timezoneId = 'Pacific/Pago_Pago';

export default defineConfig({
  testDir: '.',
  outputDir: '../test-results',
  fullyParallel: true,
  // A page, its server and its browser keep one processor busy, and part of a second.
  workers: '75%',
  // For a machine that has much else to do. Nobody waits as long unless something is broken.
  timeout: 300_000,
  expect: { timeout: 60_000 },
  forbidOnly: Boolean(process.env.CI),
  // As for the other tests: what passed only at the second try is named as flaky.
  retries: process.env.CI ? 1 : 0,
  reporter: 'list',
  projects: [
    {
      name: 'phone',
      testIgnore: /panes\.spec/,
      // A phone's browser makes room for a page that is wider than the window.
      use: { viewport: { width: 390, height: 844 }, isMobile: true },
    },
    // The main roads again, with two pages side by side.
    {
      name: 'tablet',
      testMatch: /(history|navigation|panes|sale|search|success)\.spec/,
      use: { viewport: { width: 1280, height: 800 } },
    },
  ],
  use: {
    ...devices['Desktop Chrome'],
    hasTouch: true,
    actionTimeout: 60_000,
    locale: 'zh-CN',
    timezoneId,
    screenshot: 'only-on-failure',
    // Otherwise each press would wait until its page has come to rest.
    contextOptions: { reducedMotion: 'reduce' },
    // Recording every step takes as long as the steps: TRACE=1 asks for it.
    trace: process.env.TRACE ? 'retain-on-failure' : 'off',
    ignoreHTTPSErrors: true,
    launchOptions: {
      executablePath: process.env.CHROMIUM || undefined,
      // Without a graphics card, drawing through its interface takes twice the time.
      // Nobody hears the tones of a scan.
      // Shops that other devices reach have a name, and a certificate that they have made themselves.
      args: [
        '--disable-gpu',
        '--disable-audio-output',
        '--host-resolver-rules=MAP shop.test 127.0.0.1',
      ],
      // What is cut by a scroll bar is cut for the owner of a mouse too.
      ignoreDefaultArgs: ['--hide-scrollbars'],
    },
  },
});
