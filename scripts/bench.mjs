import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { exportApp } from './exportWeb.mjs';
import { findChromium, installBrowser, installPackages } from './install.mjs';
import { readOptions } from './readOptions.mjs';

const files = readdirSync('bench').filter((name) => /\.tsx?$/.test(name));
const names = files.map((name) => name.replace(/\.tsx?$/, ''));
const { positionals } = readOptions(`npm run bench -- [some of ${names.join(', ')}]`, {
  allowPositionals: true,
});
const unknown = positionals.filter((name) => !names.includes(name));
if (unknown.length) {
  console.error(`There is no ${unknown.join(', ')} among ${names.join(', ')}.`);
  process.exit(1);
}

installPackages();
installBrowser();
exportApp();

for (const name of positionals.length ? positionals : names) {
  console.log(`\n${name}`);
  spawnSync('npx', ['tsx', `bench/${files[names.indexOf(name)]}`], {
    stdio: 'inherit',
    env: { ...process.env, CHROMIUM: findChromium() ?? '' },
  });
}
