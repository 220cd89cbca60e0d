import { existsSync, readdirSync } from 'node:fs';
import { parse } from 'node:path';
import { exportForTests } from './exportWeb.mjs';
import { findChromium, installBrowser, installPackages } from './install.mjs';
import { run } from './run.mjs';

const chosen = process.argv.slice(2);
const isForBrowser = (path) => /^(\.\/)?e2e\b/.test(path);
const inBrowser = chosen.filter(isForBrowser);
const others = chosen.filter((path) => !isForBrowser(path));

/** A path may end within a file's name, or with a line. */
function isThere(path) {
  const { dir, base } = parse(path.replace(/(:\d+)+$/, ''));
  return existsSync(dir) && readdirSync(dir).some((name) => name.startsWith(base));
}

// Beside others that are there, a wrong one would pass unnoticed.
const wrong = chosen.filter(
  (path) => /^(\.\/)?(src|server|scripts|e2e)\//.test(path) && !isThere(path),
);
if (wrong.length) {
  console.error(`There is no ${wrong.join(', ')}.`);
  process.exit(1);
}

installPackages();

// Midnight would divide what a test sells from what it then looks for among today's sales.
const hoursToNoon = 12 - new Date().getUTCHours();
process.env.TZ = `Etc/GMT${hoursToNoon < 0 ? '+' : '-'}${Math.abs(hoursToNoon)}`;

if (others.length || !chosen.length) run('npx', ['vitest', 'run', ...others]);

if (inBrowser.length || !chosen.length) {
  installBrowser();
  exportForTests();
  run('npx', ['playwright', 'test', '-c', 'e2e', ...inBrowser], {
    env: { ...process.env, CHROMIUM: findChromium() ?? '' },
  });
}
