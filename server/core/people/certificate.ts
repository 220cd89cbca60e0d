import { X509Certificate } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const DAY_MS = 24 * 60 * 60_000;
/** Some browsers take none that holds longer. */
const VALID_DAYS = 800;

const isValid = (certificate: string) =>
  Date.parse(new X509Certificate(certificate).validTo) > Date.now() + DAY_MS;

/**
 * What the shop's own address is encrypted with. Nobody vouches for it, so each browser warns once; kept
 * in the folder, it warns once only.
 */
export async function ownCertificate(folder: string) {
  const file = join(folder, 'certificate.pem');
  const kept = existsSync(file) ? readFileSync(file, 'utf8') : '';
  if (kept && isValid(kept)) return { key: kept, cert: kept };
  const { generate } = await import('selfsigned');
  const made = await generate([{ name: 'commonName', value: 'Quillo' }], {
    keySize: 2048,
    notAfterDate: new Date(Date.now() + VALID_DAYS * DAY_MS),
  });
  const both = [made.cert, made.private, ''].join('\n');
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, both, { mode: 0o600 });
  return { key: both, cert: both };
}
