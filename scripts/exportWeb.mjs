import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

const SOURCES = ['src', 'app.json', 'babel.config.js', 'metro.config.js', 'package-lock.json'];

function newestChange(path) {
  const stat = statSync(path);
  if (!stat.isDirectory()) return stat.mtimeMs;
  return Math.max(stat.mtimeMs, ...readdirSync(path).map((name) => newestChange(join(path, name))));
}

/** Builds the application for a platform, and for the browser only when a source is newer than the last build. */
export function exportApp(platform = 'web', outDir = 'dist', settings = {}) {
  const built = join(outDir, 'metadata.json');
  const page = join(outDir, 'index.html');
  const last = [page, built].find(existsSync);
  if (last && statSync(last).mtimeMs > Math.max(...SOURCES.map(newestChange))) return;
  console.log(`Building the application for ${platform} …`);
  execFileSync('npx', ['expo', 'export', '-p', platform, '--output-dir', outDir], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, ...settings, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
    shell: process.platform === 'win32',
  });
}
