/*
 * Runs five named browser specs in the `phone` project with WALK set to 1, once the packages, the
 * browser and the exported application are there.
 */
import { exportForTests } from './exportWeb.mjs';
import { findChromium, installBrowser, installPackages } from './install.mjs';
import { run } from './run.mjs';

installPackages();
installBrowser();
exportForTests();
const names = ['walk', 'typed', 'failedReads', 'bothServers', 'figures'];
const specs = names.map((name) => `e2e/${name}.spec.ts`);
run('npx', ['playwright', 'test', '-c', 'e2e', ...specs, '--project=phone'], {
  env: { ...process.env, WALK: '1', CHROMIUM: findChromium() ?? '' },
});
