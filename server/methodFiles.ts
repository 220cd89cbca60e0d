/*
 * Loads the method files of each sibling folder when this module is first imported, and maps paths
 * such as `room/methods/file.ts` to their exports.
 */
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';

/**
 * Tests lie beside the methods; requiring them here would run them.
 */
const isMethodFile = (file: string) => file.endsWith('.ts') && !file.endsWith('.test.ts');

/** What the files in each room's `methods/` export, by their path. */
export const methodFiles: Record<string, unknown> = Object.fromEntries(
  readdirSync(__dirname)
    .map((room) => join(room, 'methods'))
    .filter((folder) => existsSync(join(__dirname, folder)))
    .flatMap((folder) =>
      readdirSync(join(__dirname, folder))
        .filter(isMethodFile)
        .map((file) => [join(folder, file), require(join(__dirname, folder, file))]),
    ),
);
