import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { run } from './run.mjs';

const GATEWAY_KEY = '.data/gateway.pem';
/** What a build reads by itself; the environment comes before them. */
const SETTINGS = ['.env', '.env.local', '.env.production'];
const SOURCES = [
  'src',
  'app.json',
  'babel.config.js',
  'metro.config.js',
  'scripts/exportWeb.mjs',
  'scripts/licences.cjs',
  'package-lock.json',
  ...SETTINGS,
  GATEWAY_KEY,
];

/** File times say nothing where another version was unpacked over the folder. */
function hashOf(paths) {
  const hash = createHash('sha256');
  const add = (path) => {
    if (statSync(path).isDirectory()) {
      for (const name of readdirSync(path).sort()) add(join(path, name));
    } else {
      hash.update(path).update(readFileSync(path));
    }
  };
  for (const path of paths) if (existsSync(path)) add(path);
  return hash.digest('hex');
}

/** Some answers of the server come encrypted, and this machine's server has a key of its own. */
export const localGatewayKey = () =>
  execFileSync(process.execPath, ['--import', 'tsx', 'server/core/people/gatewayKey.ts'], {
    encoding: 'utf8',
  });

const namesKey = (file) =>
  existsSync(file) && /^EXPO_PUBLIC_GATEWAY_KEY=\S/m.test(readFileSync(file, 'utf8'));

/** A build for another server has that one's key. */
const keyOfBuild = () =>
  SETTINGS.some(namesKey) ? {} : { EXPO_PUBLIC_GATEWAY_KEY: localGatewayKey() };

const deferred = (address) => `<script>
  let sharedModules;
  globalThis.loadSharedModules = () =>
    (sharedModules ??= new Promise((resolve, reject) => {
      const script = document.createElement('script');
      script.src = '${address}';
      script.onload = resolve;
      script.onerror = () => {
        sharedModules = undefined;
        reject(new Error('${address} is missing'));
      };
      document.head.append(script);
    }));
  addEventListener('load', () => loadSharedModules().catch(() => undefined));
</script>`;

/**
 * What the parts behind import() share is one file, which grows with their number. The page would
 * wait for it; like this it comes behind the first screen, and each import() waits for it.
 */
function deferSharedModules(outDir) {
  const page = join(outDir, 'index.html');
  const html = readFileSync(page, 'utf8');
  const tag = /<script src="([^"]*__common[^"]*)" defer><\/script>/;
  if (!tag.test(html)) throw new Error(`${page} doesn't name the shared modules`);
  writeFileSync(
    page,
    html
      .replace(tag, (_tag, address) => deferred(address))
      // A phone would zoom out for a page that is pushed aside, and keep the window that this needs.
      .replace('initial-scale=1', 'initial-scale=1, minimum-scale=1'),
  );
}

/** Builds the application for a platform, unless the last build has the same sources and settings. */
export function exportApp(platform = 'web', outDir = 'dist', given = {}) {
  const env = { ...process.env, ...given, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };
  if (!existsSync(GATEWAY_KEY)) localGatewayKey();
  const settings = Object.entries(env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
  const madeOf = JSON.stringify([hashOf(SOURCES), ...settings.sort()]);
  const record = join(outDir, 'madeOf.json');
  if (existsSync(record) && readFileSync(record, 'utf8') === madeOf) return;
  console.log(`Building the application for ${platform}, this takes two or three minutes …`);
  run('npx', ['expo', 'export', '-p', platform, '--output-dir', outDir], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...keyOfBuild(), ...env },
  });
  if (platform === 'web') deferSharedModules(outDir);
  writeFileSync(record, madeOf);
}

/** What browser tests open: with the gallery, and beside the build that people use. */
export const exportForTests = () => exportApp('web', 'dist-test', { EXPO_PUBLIC_GALLERY: '1' });
