import { exportApp } from './exportWeb.mjs';
import { findChromium, installBrowser, installPackages } from './install.mjs';
import { run } from './run.mjs';

installPackages();
installBrowser();
exportApp('web', 'dist-test', { EXPO_PUBLIC_GALLERY: '1' });
const specs = ['e2e/walk.spec.ts', 'e2e/failedReads.spec.ts', 'e2e/bothServers.spec.ts'];
run('npx', ['playwright', 'test', '-c', 'e2e', ...specs, '--project=phone'], {
  env: { ...process.env, WALK: '1', CHROMIUM: findChromium() ?? '' },
});
