import { spawnSync } from 'node:child_process';
import { installPackages } from './install.mjs';

installPackages();

const CHECKS = [
  ['tsc', '--noEmit'],
  // Plain tsc never compares a module's browser variant with its callers.
  ['tsc', '--noEmit', '-p', 'tsconfig.web.json'],
  ['biome', 'check', '--error-on-warnings'],
  ['tsx', 'scripts/checkTexts.ts'],
  ['tsx', 'scripts/checkNames.ts'],
  ['tsx', 'scripts/checkForms.ts'],
];

const failed = [];
for (const command of CHECKS) {
  console.log(command.join(' '));
  const { status } = spawnSync('npx', command, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) failed.push(command.join(' '));
}
console.log(failed.length ? `To mend, see above: ${failed.join(', ')}` : 'All is well.');
process.exit(failed.length ? 1 : 0);
