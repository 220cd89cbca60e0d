import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

const SOURCES = ['src', 'app.json', 'babel.config.js', 'metro.config.js', 'package-lock.json'];

function newestChange(path) {
  const stat = statSync(path);
  if (!stat.isDirectory()) return stat.mtimeMs;
  return Math.max(stat.mtimeMs, ...readdirSync(path).map((name) => newestChange(join(path, name))));
}

const GATEWAY_KEY = '.data/gateway.pem';

/** Some answers of the server come encrypted, and this machine's server has a key of its own. */
const localGatewayKey = () =>
  execFileSync(process.execPath, ['--import', 'tsx', 'server/gatewayKey.ts'], { encoding: 'utf8' });

/** Builds the application for a platform, and for the browser only when a source is newer than the last build. */
export function exportApp(platform = 'web', outDir = 'dist', settings = {}) {
  const built = join(outDir, 'metadata.json');
  const page = join(outDir, 'index.html');
  const last = [page, built].find(existsSync);
  const sources = [...SOURCES, GATEWAY_KEY];
  const isFresh = () => statSync(last).mtimeMs > Math.max(...sources.map(newestChange));
  if (last && existsSync(GATEWAY_KEY) && isFresh()) return;
  console.log(`Building the application for ${platform} …`);
  execFileSync('npx', ['expo', 'export', '-p', platform, '--output-dir', outDir], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: {
      EXPO_PUBLIC_GATEWAY_KEY: localGatewayKey(),
      ...process.env,
      ...settings,
      CI: '1',
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
    },
    shell: process.platform === 'win32',
  });
}
