import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { syncedTables, type TableType } from '../../../src/db/tableTypes';
import type { Handlers } from '../../core/forms/handlers';
import { placeOf } from '../../core/people/authorizations';
import { isApart, isKnownTo, type PartyKind, stateIn } from '../../core/people/knownTo';
import { may, maySee } from '../../core/people/rights';
import { numberEnd } from '../../core/people/seenNumber';
import { type Handler, refuse } from '../../core/people/session';
import { rows, value } from '../../core/records/db';
import type { Rec } from '../../core/records/record';
import { brandRatios, priceRules, supplierRatios, type Veil } from '../costRatios';
import { isGoods, isKnownIn } from '../styleShops';

type Columns = [name: keyof Rec, definition: string][];

/** A day alone would be read as midnight in London, which is the evening before in New York. */
const timeOf = (text: string) =>
  Date.parse(text.length > 10 ? text.replace(' ', 'T') : `${text}T00:00:00`) || null;

/** The columns of a local table: dates are milliseconds there. */
function project(data: Rec, columns: Columns) {
  const row: Partial<Rec> = { flag: data.flag };
  for (const [name, definition] of columns) {
    const stored = data[name];
    const isDate = definition.startsWith('datetime') && typeof stored === 'string';
    row[name] = isDate ? timeOf(stored) : stored;
  }
  return row;
}

const costs: Veil = {
  name: 'withoutCosts',
  isOpen: (session) => maySee(Generals.purprice, session),
  shown: (row) => ({ ...row, purPrice: 0 }),
};

const numbers: Veil = {
  name: 'withoutNumbers',
  isOpen: (session) => may(Features.customer.checkPhone, session),
  shown: (row) => ({ ...row, mobile: numberEnd(row.mobile) }),
};

const suppliers: Veil = {
  name: 'withoutSuppliers',
  isOpen: (session) => maySee(Generals.provider, session),
  shown: () => undefined,
};

/**
 * What lies on a device is no more than its user may see, but for names of customers and for sale prices.
 * Whoever sells chooses customers by name, and goes on with the bills of colleagues whose customers have a
 * price of their own: without it, what is added to such a bill would cost the retail price.
 */
const VEILS: Partial<Record<TableType, Veil[]>> = {
  dres_style: [costs],
  dres_shop_sku: [costs],
  sc_user_cust: [numbers],
  sc_org_supp: [suppliers, supplierRatios],
  sc_dict: [brandRatios, priceRules],
};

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

const isParty = (table: unknown): table is PartyKind =>
  table === 'sc_user_cust' || table === 'sc_org_supp';

const MOST_ROWS = 10_000;

/** The records of a table that changed after a watermark, the oldest change first. */
const syncData: Handler = ({ table, lastSyncTime, pageSize }, session) => {
  if (!Object.hasOwn(syncedTables, String(table))) refuse('没有这个数据表');
  const columns = Object.entries(syncedTables[table as TableType].columns) as Columns;
  const size = Math.min(Number(pageSize) || MOST_ROWS, MOST_ROWS);
  const veils = (VEILS[table as TableType] ?? []).filter((veil) => !veil.isOpen(session));
  const hasOwnParties = isParty(table) && isApart(table, session);
  // Stands in the watermark: who is to see other things of them gets the table anew.
  const isStaff = table === 'hr_staff';
  const view = [
    ...veils.map(({ name }) => name),
    ...(hasOwnParties ? ['own'] : []),
    ...(isStaff ? [`at ${session.shopId}`] : []),
  ].join();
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
    rows: known.flatMap((record) => {
      let row: Partial<Rec> | undefined = {
        ...project(record, columns),
        // For a device, whoever several shops know, or works in several, belongs to its own.
        ...(hasOwnParties &&
          isKnownTo(record, session.shopId) && {
            shopId: session.shopId,
            flag: stateIn(table, record, session),
          }),
        ...(isStaff && { shopId: placeOf(record as Rec<'hr_staff'>, session) }),
      };
      for (const veil of veils) row = row && veil.shown(row);
      return row ?? [];
    }),
    lastSyncTime: [opening, page.at(-1)?.rev ?? after, ...(view ? [view] : [])].join(':'),
    isFromStart: revision === undefined,
    more: found.length > size,
  };
};

export default { 'vx-syncdata': syncData } satisfies Handlers;
