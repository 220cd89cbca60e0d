import { Generals } from '../../../src/core/Generals';
import { syncedTables, type TableType } from '../../../src/db/tableTypes';
import { rows, value } from '../../core/db';
import type { Rec } from '../../core/record';
import { maySee } from '../../core/rights';
import { type Handler, refuse } from '../../core/session';
import { isGoods, isKnownIn } from '../styleShops';

type Columns = [name: string, definition: string][];

/** The columns of a local table: dates are milliseconds there. */
function project(data: Record<string, unknown>, columns: Columns) {
  const row: Record<string, unknown> = { flag: data.flag };
  for (const [name, definition] of columns) {
    const stored = data[name];
    const isDate = definition.startsWith('datetime') && typeof stored === 'string';
    row[name] = isDate ? Date.parse(stored.replace(' ', 'T')) || null : stored;
  }
  return row;
}

/** What the shop pays for its goods isn't on the device of who may not see it. */
const COST = 'purPrice';
const WITHOUT_COSTS = 'withoutCosts';

/**
 * How far a device has the changes; nothing when it counts in other data than these, or has them as
 * somebody may see them who has other rights.
 */
function knownRevision(watermark: unknown, view: string) {
  const [name, rev, seenAs = ''] = String(watermark ?? '').split(':');
  if (seenAs !== view) return undefined;
  const isKnown = value(
    `SELECT 1 FROM opening WHERE name = ? AND ? <= coalesce(
       (SELECT later.rev FROM opening later WHERE later.id > opening.id ORDER BY later.id LIMIT 1),
       ?)`,
    name,
    Number(rev) || 0,
    Number.MAX_SAFE_INTEGER,
  );
  return isKnown ? Number(rev) : undefined;
}

const isJoined = ({ joinedShops }: Rec, shopId: number) =>
  Boolean(joinedShops) && String(joinedShops).split(',').map(Number).includes(shopId);

const MOST_ROWS = 10_000;

/** The records of a table that changed after a watermark, the oldest change first. */
const syncData: Handler = ({ table, lastSyncTime, pageSize }, session) => {
  if (!Object.hasOwn(syncedTables, String(table))) refuse('没有这个数据表');
  const columns: Columns = Object.entries(syncedTables[table as TableType].columns);
  const size = Math.min(Number(pageSize) || MOST_ROWS, MOST_ROWS);
  const hidesCosts = columns.some(([name]) => name === COST) && !maySee(Generals.purprice, session);
  const view = hidesCosts ? WITHOUT_COSTS : '';
  const revision = knownRevision(lastSyncTime, view);
  const after = revision ?? 0;
  const opening = value<string>('SELECT name FROM opening ORDER BY id DESC LIMIT 1');
  const found = rows<{ rev: number; data: string }>(
    'SELECT rev, data FROM rec WHERE kind = ? AND rev > ? AND unitId = ? ORDER BY rev LIMIT ?',
    table,
    after,
    session.unitId,
    size + 1,
  );
  const page = found.slice(0, size);
  const records = page.map(({ data }): Rec => JSON.parse(data));
  const known = isGoods(String(table))
    ? records.filter((record) => isKnownIn(record, session.shopId))
    : records;
  return {
    rows: known.map((record) => ({
      ...project(record, columns),
      // A party that several shops know belongs, for a device, to its own.
      ...(isJoined(record, session.shopId) && { shopId: session.shopId }),
      ...(hidesCosts && { [COST]: 0 }),
    })),
    lastSyncTime: [opening, page.at(-1)?.rev ?? after, ...(view ? [view] : [])].join(':'),
    isFromStart: revision === undefined,
    more: found.length > size,
  };
};

export default { 'vx-syncdata': syncData } satisfies Record<string, Handler>;
