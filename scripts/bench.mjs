import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { exportApp } from './exportWeb.mjs';
import { findChromium, installBrowser, installPackages } from './install.mjs';

installPackages();
installBrowser();
exportApp();

const [only] = process.argv.slice(2);
for (const file of readdirSync('bench').filter((name) => /\.tsx?$/.test(name))) {
  if (only && !file.startsWith(only)) continue;
  console.log(`\n${file.replace(/\.tsx?$/, '')}`);
  spawnSync('npx', ['tsx', `bench/${file}`], {
    stdio: 'inherit',
    env: { ...process.env, CHROMIUM: findChromium() ?? '' },
  });
}
