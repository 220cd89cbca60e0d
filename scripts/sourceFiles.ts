import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';

/** The files that match, those that aren't committed yet among them. */
export const sourceFiles = (...patterns: string[]) =>
  execFileSync('git', ['ls-files', '-co', '--exclude-standard', ...patterns], { encoding: 'utf8' })
    .trim()
    .split('\n')
    .filter((path) => existsSync(path));
