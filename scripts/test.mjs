import { spawnSync } from 'node:child_process';
import { exportApp } from './exportWeb.mjs';
import { findChromium, installBrowser, installPackages } from './install.mjs';

installPackages();
installBrowser();

function run(...command) {
  const { status } = spawnSync('npx', command, {
    stdio: 'inherit',
    env: { ...process.env, CHROMIUM: findChromium() ?? '' },
    shell: process.platform === 'win32',
  });
  if (status !== 0) process.exit(status ?? 1);
}

run('vitest', 'run');
exportApp('web', 'dist-test', { EXPO_PUBLIC_GALLERY: '1' });
run('playwright', 'test', '-c', 'e2e');
