import { exportApp } from './exportWeb.mjs';
import { findChromium, installBrowser, installPackages } from './install.mjs';
import { run } from './run.mjs';

installPackages();
installBrowser();

run('npx', ['vitest', 'run']);
exportApp('web', 'dist-test', { EXPO_PUBLIC_GALLERY: '1' });
run('npx', ['playwright', 'test', '-c', 'e2e'], {
  env: { ...process.env, CHROMIUM: findChromium() ?? '' },
});
