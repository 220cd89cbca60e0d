// The local server and the application, both reloading when a file changes.
import { spawn } from 'node:child_process';
import { localGatewayKey } from './exportWeb.mjs';
import { installPackages } from './install.mjs';
import { choosePassword } from './openShop.mjs';

installPackages();
choosePassword(false);

const serverPort = process.env.PORT ?? '4000';

// Node itself, since npx would leave the command behind when it is ended.
const start = (args, env) =>
  spawn(process.execPath, args, { stdio: 'inherit', env: { ...process.env, ...env } });

const children = [
  start(['node_modules/tsx/dist/cli.mjs', 'watch', 'server/main.ts'], { PORT: serverPort }),
  start(['node_modules/expo/bin/cli', 'start', '--web', '--port', '8081'], {
    EXPO_PUBLIC_SERVER_URL: `http://localhost:${serverPort}`,
    EXPO_PUBLIC_GATEWAY_KEY: localGatewayKey(),
    EXPO_PUBLIC_GALLERY: '1',
  }),
];
const end = () => {
  for (const child of children) child.kill();
};
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, end);
for (const child of children) child.on('exit', end);
