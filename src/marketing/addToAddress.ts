import { AppConfig } from '../core/AppConfig';

export type AddressFields = Record<string, string | number | null | undefined>;

/** With these a stranger could act as the user. */
const SECRETS = ['sessionId', 'mktToken'];

/** One of this build's own servers, reached as safely as the build says. */
function isOwnServer(address: string) {
  if (!URL.canParse(address)) return false;
  const { protocol, host } = new URL(address);
  return [AppConfig.serverUrl, AppConfig.commonWebDocUrl].some((own) => {
    const known = new URL(own);
    return host === known.host && (protocol === 'https:' || protocol === known.protocol);
  });
}

/** Where the query ends: a page's anchor stands behind it, while a route behind "#/" has a query of its own. */
function queryEnd(address: string) {
  const hash = address.indexOf('#');
  const isRoute = address[hash + 1] === '/' && !address.slice(0, hash).includes('?');
  return hash < 0 || isRoute ? address.length : hash;
}

/**
 * Adds fields to the query of a web address; one that it has already keeps its place and gets the
 * new value. Empty ones are left out, and secrets go to the build's own servers only.
 */
export function addToAddress(address: string, fields: AddressFields) {
  const end = queryEnd(address);
  const [, base, query = ''] = /^([^?]*)\??(.*)$/s.exec(address.slice(0, end)) ?? [];
  const pairs = new Map(
    query.split('&').map((pair) => {
      const [name] = pair.split('=');
      return [name, pair.slice(name.length + 1)];
    }),
  );
  const maySeeSecrets = isOwnServer(address);
  for (const [name, value] of Object.entries(fields)) {
    if (SECRETS.includes(name) && !maySeeSecrets) continue;
    pairs.set(name, encodeURIComponent(value ?? ''));
  }
  const joined = [...pairs].filter(([, value]) => value).map((pair) => pair.join('='));
  return [base, ...(joined.length ? ['?', joined.join('&')] : []), address.slice(end)].join('');
}
