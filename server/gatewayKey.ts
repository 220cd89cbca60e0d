import {
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  type KeyObject,
} from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

const FILE = '.data/gateway.pem';

/** The key of this machine's gateway, made when it is first asked for. */
export function gatewayKey(): KeyObject {
  if (!existsSync(FILE)) {
    const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
    mkdirSync(dirname(FILE), { recursive: true });
    writeFileSync(FILE, privateKey.export({ type: 'pkcs8', format: 'pem' }), { mode: 0o600 });
  }
  return createPrivateKey(readFileSync(FILE));
}

/** What an application is built with to speak to this gateway. */
export const publicGatewayKey = () =>
  createPublicKey(gatewayKey()).export({ type: 'spki', format: 'der' }).toString('base64');

if (process.argv[1] === __filename) process.stdout.write(publicGatewayKey());
