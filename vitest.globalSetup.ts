import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** All test files of a run share one folder of demonstration shops. */
export default function setup() {
  const folder = mkdtempSync(join(tmpdir(), 'quillo-shops-'));
  process.env.TEST_SHOPS = folder;
  return () => rmSync(folder, { recursive: true, force: true });
}
