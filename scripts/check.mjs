import { spawn } from 'node:child_process';
import { text } from 'node:stream/consumers';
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
  ['tsx', 'scripts/checkDocs.ts'],
];

/** Side by side they take a third of the time. Each tells all that it has found at its end. */
async function passes(command) {
  const child = spawn('npx', command, {
    stdio: ['ignore', 'pipe', 'pipe'],
    shell: process.platform === 'win32',
  });
  const ended = new Promise((resolve) => child.on('close', resolve));
  const said = await Promise.all([text(child.stdout), text(child.stderr)]);
  const status = await ended;
  console.log([command.join(' '), ...said].filter(Boolean).join('\n'));
  return status === 0;
}

const passed = await Promise.all(CHECKS.map(passes));
const failed = CHECKS.filter((_check, index) => !passed[index]).map((check) => check.join(' '));
console.log(failed.length ? `To mend, see above: ${failed.join(', ')}` : 'All is well.');
process.exit(failed.length ? 1 : 0);
