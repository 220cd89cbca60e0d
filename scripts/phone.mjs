import { spawn, spawnSync } from 'node:child_process';
import { existsSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { localGatewayKey } from './exportWeb.mjs';
import { installPackages } from './install.mjs';
import { readOptions } from './readOptions.mjs';

const HELP = `npm run phone -- [android or ios] [options]

  --wifi                   over the network: for a phone without a cable, and for any real iPhone
  --address 192.168.1.20   by which the phone reaches this computer, where it is in several networks
  --dev                    a change in the code is on the phone when it is saved
  --port 4001              another port than 4000`;

const { values, positionals } = readOptions(HELP, {
  allowPositionals: true,
  options: {
    port: { type: 'string', default: process.env.PORT ?? '4000' },
    wifi: { type: 'boolean' },
    address: { type: 'string' },
    dev: { type: 'boolean' },
  },
});
const { port } = values;
const system = positionals[0] ?? 'android';
if (!['android', 'ios'].includes(system)) {
  console.error(`"${system}" is no kind of phone: take android or ios.`);
  process.exit(1);
}

/** Android Studio keeps its tools to itself. */
const sdk = [
  process.env.ANDROID_HOME,
  process.env.ANDROID_SDK_ROOT,
  ...['Library/Android/sdk', 'Android/Sdk', 'AppData/Local/Android/Sdk'].map((path) =>
    join(homedir(), path),
  ),
].find((path) => path && existsSync(path));
if (system === 'android' && !sdk) {
  console.error('Android Studio is missing: install it and open it once, which fetches its tools.');
  console.error('Where they lie in a folder of your own, ANDROID_HOME names it.');
  process.exit(1);
}

/** An emulator, or a phone on a cable, reaches this computer's port as its own. */
const goesThroughCable = () =>
  spawnSync(join(sdk, 'platform-tools', 'adb'), ['reverse', `tcp:${port}`, `tcp:${port}`], {
    stdio: 'ignore',
  }).status === 0;

installPackages();
const { networkAddresses, openShop } = await import('./openShop.mjs');
const isNear = !values.wifi && !values.address && (system === 'ios' || goesThroughCable());
const [first, ...others] = networkAddresses();
const address = values.address ?? first;
if (!isNear && !address) {
  console.error('This computer is in no network, and no phone is on its cable (adb devices).');
  process.exit(1);
}
const url = `http://${isNear ? 'localhost' : address}:${port}`;
await openShop({ port, isOpen: !isNear });
const way = isNear
  ? 'the simulator, or the cable'
  : 'the network: the phone has to be in the same one';
console.log(`\n  The phone reaches the shop at ${url}, through ${way}.`);
if (!isNear && !values.address && others.length) {
  console.log(`  Is it in another one? Add --address ${others.join(' or ')}.`);
}
console.log();

const build = {
  android: ['run:android', '--variant', values.dev ? 'debug' : 'release'],
  ios: [
    'run:ios',
    '--configuration',
    values.dev ? 'Debug' : 'Release',
    ...(isNear ? [] : ['--device']),
  ],
};
const settings = { EXPO_PUBLIC_SERVER_URL: url, EXPO_PUBLIC_GATEWAY_KEY: localGatewayKey() };
// Android's build takes the last bundle again unless a script has changed.
writeFileSync('.data/phone.js', `// ${JSON.stringify(settings)}\n`);

// The shop goes on when the build is done.
spawn('npx', ['expo', ...build[system]], {
  stdio: 'inherit',
  shell: process.platform === 'win32',
  env: { ...process.env, ...settings },
});
