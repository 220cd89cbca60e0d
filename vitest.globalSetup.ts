import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';

/** All test files of a run share one folder of demonstration shops. */
export default function setup({ vitest }: TestProject) {
  const folder = mkdtempSync(join(tmpdir(), 'quillo-shops-'));
  process.env.TEST_SHOPS = folder;
  // Who watches his files changes modules while tests run.
  if (!vitest.config.watch) process.env.TEST_MODULES = join(folder, 'modules.jsonl');
  return () => rmSync(folder, { recursive: true, force: true });
}
