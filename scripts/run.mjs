import { spawnSync } from 'node:child_process';

/** Runs a command that says itself what goes wrong; then nothing after it makes sense. */
export function run(command, args, options = {}) {
  const { status } = spawnSync(command, args, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    ...options,
  });
  if (status !== 0) process.exit(status ?? 1);
}
