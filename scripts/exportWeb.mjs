import { execFileSync } from 'node:child_process';
import {
  existsSync,
  readdirSync,
  readFileSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { run } from './run.mjs';

const GATEWAY_KEY = '.data/gateway.pem';
const SOURCES = [
  'src',
  'app.json',
  'babel.config.js',
  'metro.config.js',
  'scripts/exportWeb.mjs',
  'package-lock.json',
  GATEWAY_KEY,
];

function newestChange(path) {
  const stat = statSync(path);
  if (!stat.isDirectory()) return stat.mtimeMs;
  return Math.max(stat.mtimeMs, ...readdirSync(path).map((name) => newestChange(join(path, name))));
}

/** Some answers of the server come encrypted, and this machine's server has a key of its own. */
const localGatewayKey = () =>
  execFileSync(process.execPath, ['--import', 'tsx', 'server/core/gatewayKey.ts'], {
    encoding: 'utf8',
  });

const deferred = (address) => `<script>
  let sharedModules;
  globalThis.loadSharedModules = () =>
    (sharedModules ??= new Promise((resolve, reject) => {
      const script = document.createElement('script');
      script.src = '${address}';
      script.onload = resolve;
      script.onerror = () => {
        sharedModules = undefined;
        reject(new Error('${address} is missing'));
      };
      document.head.append(script);
    }));
  addEventListener('load', () => loadSharedModules().catch(() => undefined));
</script>`;

/**
 * What the parts behind import() share is one file, which grows with their number. The page would
 * wait for it; like this it comes behind the first screen, and each import() waits for it.
 */
function deferSharedModules(outDir) {
  const page = join(outDir, 'index.html');
  const html = readFileSync(page, 'utf8');
  const tag = /<script src="([^"]*__common[^"]*)" defer><\/script>/;
  if (!tag.test(html)) throw new Error(`${page} doesn't name the shared modules`);
  writeFileSync(
    page,
    html.replace(tag, (_tag, address) => deferred(address)),
  );
}

/** Builds the application for a platform, unless the last build has the same sources and settings. */
export function exportApp(platform = 'web', outDir = 'dist', given = {}) {
  const env = { ...process.env, ...given, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };
  const settings = JSON.stringify(
    Object.entries(env)
      .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
      .sort(),
  );
  const record = join(outDir, 'settings.json');
  const isFresh =
    existsSync(record) &&
    existsSync(GATEWAY_KEY) &&
    readFileSync(record, 'utf8') === settings &&
    statSync(record).mtimeMs > Math.max(...SOURCES.map(newestChange));
  if (isFresh) return;
  console.log(`Building the application for ${platform} …`);
  const key = localGatewayKey();
  const start = new Date();
  run('npx', ['expo', 'export', '-p', platform, '--output-dir', outDir], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { EXPO_PUBLIC_GATEWAY_KEY: key, ...env },
  });
  if (platform === 'web') deferSharedModules(outDir);
  writeFileSync(record, settings);
  // What was changed during the build may not be in it.
  utimesSync(record, start, start);
}
