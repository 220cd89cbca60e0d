import { existsSync, statSync } from 'node:fs';
import { createInterface } from 'node:readline/promises';

/** The last command of yesterday comes back by the arrow key, and would delete what was sold since. */
export async function agreesToReset(file, input = process.stdin, output = process.stdout) {
  if (!input.isTTY || !existsSync(file)) return true;
  const lines = createInterface({ input, output });
  lines.once('SIGINT', () => process.exit(1));
  const last = statSync(file).mtime.toLocaleString();
  const answer = await lines.question(
    `  This deletes all that the shop has saved, the last of it on ${last}. Type "delete" to go on: `,
  );
  lines.close();
  return answer.trim().toLowerCase() === 'delete';
}
