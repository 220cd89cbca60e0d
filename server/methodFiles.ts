import { readdirSync } from 'node:fs';
import { join } from 'node:path';

const folder = join(__dirname, 'methods');

/** What the files of `methods/` export, by their path. */
export const methodFiles: Record<string, unknown> = Object.fromEntries(
  readdirSync(folder)
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
    .map((file) => [`methods/${file}`, require(join(folder, file))]),
);
