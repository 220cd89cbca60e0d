import type { WidgetAction } from '../../core/WidgetActionSvc';

type Pairs = Record<string, string>;

const CONNECT = 'wriConnect';

/** The pairs of an address; nothing where one of them can't be read. */
export function pairsIn(text: string): Pairs | undefined {
  try {
    const pairs = text.matchAll(/[?&]([^&=]+)=([^&=]*)/g);
    return Object.fromEntries(
      Array.from(pairs, ([, name, value]) => [decodeURIComponent(name), decodeURIComponent(value)]),
    );
  } catch {
    return;
  }
}

/** What a scanned code says of the upstream with which it connects. */
export function connectPairs(code: string): Pairs | undefined {
  const pairs = pairsIn(code);
  return pairs?.eventType === CONNECT ? pairs : undefined;
}

/**
 * The same for a link. A browser's link can say it twice: `invalid` is one that contradicts itself.
 */
export function readOwnedWidgetConnect({
  type,
  target,
  query,
  params,
}: WidgetAction): { params?: Pairs; invalid?: true } | undefined {
  if (type !== 'parsing' || target !== 'index') return;
  if (params === undefined) return query.eventType === CONNECT ? { params: query } : undefined;
  const pairs = pairsIn(params);
  if (!pairs) return { invalid: true };
  if (query.eventType !== CONNECT && pairs.eventType !== CONNECT) return;
  const names = Object.keys(query);
  const isSame =
    names.length === Object.keys(pairs).length &&
    names.every((name) => query[name] === pairs[name]);
  return isSame || !Object.keys(pairs).length ? { params: query } : { invalid: true };
}
