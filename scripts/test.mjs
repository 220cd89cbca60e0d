import { exportForTests } from './exportWeb.mjs';
import { findChromium, installBrowser, installPackages } from './install.mjs';
import { run } from './run.mjs';

installPackages();
installBrowser();

// Midnight would divide what a test sells from what it then looks for among today's sales.
const hoursToNoon = 12 - new Date().getUTCHours();
process.env.TZ = `Etc/GMT${hoursToNoon < 0 ? '+' : '-'}${Math.abs(hoursToNoon)}`;

run('npx', ['vitest', 'run']);
exportForTests();
run('npx', ['playwright', 'test', '-c', 'e2e'], {
  env: { ...process.env, CHROMIUM: findChromium() ?? '' },
});
