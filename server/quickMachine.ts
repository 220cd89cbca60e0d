import crypto from 'node:crypto';
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';

/** For tests: no power cut takes what they write, and the same password is hashed once. */
export function makeMachineQuick() {
  const { scryptSync } = crypto;
  const known = new Map<string, ReturnType<typeof scryptSync>>();
  crypto.scryptSync = (password, salt, length) => {
    const asked = `${password} ${Buffer.from(salt as Buffer).toString('base64')}`;
    const hash = known.get(asked) ?? scryptSync(password, salt, length);
    known.set(asked, hash);
    return hash;
  };
  fs.fsyncSync = () => undefined;
  syncBuiltinESMExports();
}
