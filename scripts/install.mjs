// Installs what this machine lacks. It runs before any package is there, so it uses Node alone.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { run } from './run.mjs';

const readJson = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined);

function packagesAreInstalled() {
  const wanted = readJson('package-lock.json').packages;
  const installed = readJson('node_modules/.package-lock.json')?.packages ?? {};
  return Object.entries(wanted).every(
    ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
  );
}

/** What would otherwise fail minutes later, in a package that nobody here knows. */
export function checkNode(version = process.versions.node) {
  const oldest = readJson('package.json').engines.node.replace('>=', '');
  if (version.localeCompare(oldest, 'en', { numeric: true }) >= 0) return;
  console.error(`Node ${version} is too old for Quillo: install 22 or newer from nodejs.org.`);
  process.exit(1);
}

export function installPackages() {
  checkNode();
  if (packagesAreInstalled()) return;
  console.log('Installing packages, this takes a minute …');
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);
}

const answers = (command, ...args) => spawnSync(command, args, { encoding: 'utf8' });

/** Chromium without windows, which cost a third of a page's work. Not every system has it. */
const WINDOWLESS = 'chromium-headless-shell';

export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const names = `${WINDOWLESS} chromium chromium-browser google-chrome`;
  const found = answers('sh', '-c', `for name in ${names}; do command -v $name; done`);
  return found.stdout?.split('\n')[0] || undefined;
}

/** The browser tests need Chromium, and a font with Chinese letters for their pictures. */
export function installBrowser() {
  const hasFont = Boolean(answers('fc-list', ':lang=zh-cn').stdout?.trim());
  if (findChromium() && hasFont) return;
  const canUseApt = process.getuid?.() === 0 && answers('apt-get', '--version').status === 0;
  if (canUseApt) {
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    run('apt-get', ['update', '-qq'], { env });
    const browser = answers('apt-cache', 'show', WINDOWLESS).status ? 'chromium' : WINDOWLESS;
    const missing = [!findChromium() && browser, !hasFont && 'fonts-noto-cjk'].filter(Boolean);
    console.log(`Installing ${missing.join(' and ')} …`);
    run('apt-get', ['install', '-y', '-qq', ...missing], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env,
    });
  } else if (!findChromium()) {
    run('npx', ['playwright', 'install', 'chromium']);
  }
}
