const keys = new WeakMap<object, string>();
let lastNumber = 0;

const isOwner = (value: unknown): value is object =>
  (typeof value === 'object' && value !== null) || typeof value === 'function';

/** Names a store for as long as it lives: a list of bills begins anew with another store only. */
export function getBillHistoryContentKey(owner: unknown): string {
  if (!isOwner(owner)) return 'bill-history-content-unbound';
  let key = keys.get(owner);
  if (!key) {
    lastNumber += 1;
    key = `bill-history-content-${lastNumber}`;
    keys.set(owner, key);
  }
  return key;
}
