import { readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { defineConfig } from 'vitest/config';

const extensions = ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'];
const conditions = ['browser', 'module', 'import', 'default'];

/** They change the time zone or measure their own work, which threads share. */
const ownProcess = [
  'server/bill/unsold.test.ts',
  'server/call.test.ts',
  'server/goods/methods/goodsList.test.ts',
  'server/main.test.ts',
  'server/message/methods/messages.test.ts',
  'server/sale/refund.test.ts',
  'server/shopClock.test.ts',
  'src/bill/goodsPicker/GoodsAddStore.test.ts',
  'src/core/numbers/DateUtl.test.ts',
  'src/core/texts/Validators.test.ts',
  'src/core/usage/maskSecrets.test.ts',
  'src/staff/staff.test.ts',
];

const files = ['src', 'server', 'scripts'].flatMap((room) =>
  readdirSync(room, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.test\.tsx?$/.test(name))
    .map((name) => join(room, name)),
);

/** They draw, or replace modules, which the next file of their thread would notice. */
const ownThread = files.filter((file) =>
  /@vitest-environment|\bvi\.mock\(/.test(readFileSync(file, 'utf8')),
);

export default defineConfig({
  plugins: [
    {
      // The bundler hands such files out by their address.
      name: 'wasm-address',
      enforce: 'pre',
      load: (id) => (id.endsWith('.wasm') ? `export default ${JSON.stringify(id)}` : undefined),
    },
    {
      // Its source maps name files that it doesn't bring, and each would be told as a warning.
      name: 'without-source-maps',
      enforce: 'pre',
      load: (id) =>
        /react-native-android-widget.*\.js$/.test(id)
          ? readFileSync(id, 'utf8').replace(/^\/\/# sourceMappingURL=.*$/m, '')
          : undefined,
    },
  ],
  define: { __DEV__: 'true', 'process.env.EXPO_OS': '"web"' },
  resolve: {
    alias: [
      { find: /^react-native$/, replacement: 'react-native-web' },
      // A decoder is an address here, as in the exported application.
      { find: /\.wasm$/, replacement: '.wasm?url' },
      // Its variant for browsers only says that they have their own.
      { find: /^ws$/, replacement: resolve('node_modules/ws/wrapper.mjs') },
      {
        find: 'react-native-keyboard-controller',
        replacement: resolve('src/platform/keyboardController.web.ts'),
      },
      // The whole package starts a runtime that only the bundler can prepare.
      { find: /^expo$/, replacement: 'expo-modules-core' },
      { find: /^expo-sqlite$/, replacement: resolve('src/platform/nodeSqlite.ts') },
      // Every text is there, as once the first part of the application was loaded.
      {
        find: /^(\.\.\/\.\.\/resource\/texts\/zhHansCn)\/start$/,
        replacement: '$1',
      },
      { find: /^\.\/methodFiles$/, replacement: resolve('server/methodFiles.vitest.ts') },
    ],
    extensions,
    mainFields: ['browser', 'module', 'main'],
    conditions,
  },
  ssr: { resolve: { conditions, externalConditions: ['node', 'import', 'default'] } },
  test: {
    // Threads begin sooner than processes, and what one has compiled for a file it needn't compile for the next. Each
    // file has its modules anew: see `endTestFile`.
    projects: [
      {
        extends: true,
        test: {
          name: 'shared threads',
          pool: 'threads',
          isolate: false,
          include: files,
          exclude: [...ownThread, ...ownProcess],
        },
      },
      {
        extends: true,
        test: { name: 'threads', pool: 'threads', include: ownThread, exclude: ownProcess },
      },
      { extends: true, test: { name: 'processes', pool: 'forks', include: ownProcess } },
    ],
    globalSetup: './vitest.globalSetup.ts',
    setupFiles: ['./vitest.setup.ts'],
    // Long enough for a busy machine, and for the file that makes the demonstration shop first.
    hookTimeout: 300_000,
    testTimeout: 300_000,
    expect: { poll: { timeout: 60_000 } },
    // A machine that stands still for a moment refuses no change; what passed only then is named.
    retry: process.env.CI ? 1 : 0,
    server: {
      deps: {
        inline: [/react-native/, /@react-navigation/, /expo/, /zxing-wasm/],
      },
    },
  },
});
