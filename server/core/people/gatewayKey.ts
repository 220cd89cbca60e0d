import {
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  type KeyObject,
} from 'node:crypto';
import { existsSync, linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

const FILE = '.data/gateway.pem';

/** Of several processes that need a key at once the first one's holds, and nobody reads half of it. */
function makeKey() {
  const own = `${FILE}.${process.pid}`;
  const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
  mkdirSync(dirname(FILE), { recursive: true });
  writeFileSync(own, privateKey.export({ type: 'pkcs8', format: 'pem' }), { mode: 0o600 });
  try {
    linkSync(own, FILE);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
  } finally {
    rmSync(own);
  }
}

/** The key of this machine's gateway, made when it is first asked for. */
export function gatewayKey(): KeyObject {
  if (!existsSync(FILE)) makeKey();
  return createPrivateKey(readFileSync(FILE));
}

/** What an application is built with to speak to this gateway. */
export const publicGatewayKey = () =>
  createPublicKey(gatewayKey()).export({ type: 'spki', format: 'der' }).toString('base64');

if (process.argv[1] === __filename) process.stdout.write(publicGatewayKey());
