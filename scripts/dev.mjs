// The local server and the application, both reloading when a file changes.
import { spawn } from 'node:child_process';
import { installPackages } from './install.mjs';

installPackages();

const serverPort = process.env.PORT ?? '4000';
const children = [
  spawn('npx', ['tsx', 'watch', 'server/main.ts'], {
    stdio: 'inherit',
    env: { ...process.env, PORT: serverPort },
  }),
  spawn('npx', ['expo', 'start', '--web', '--port', '8081'], {
    stdio: 'inherit',
    env: {
      ...process.env,
      EXPO_PUBLIC_SERVER_URL: `http://localhost:${serverPort}`,
      EXPO_PUBLIC_GALLERY: '1',
    },
  }),
];
const end = () => {
  for (const child of children) child.kill();
};
process.on('SIGINT', end);
for (const child of children) child.on('exit', end);
