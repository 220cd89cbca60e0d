import type { Fields } from '../forms/form';
import type { Session } from '../people/session';
import { onWrite, rows, value } from '../records/db';
import { annotate, get, records, timeText } from '../records/record';

/** Where this computer stands. */
const HERE = Intl.DateTimeFormat().resolvedOptions().timeZone;

const zoneNow = () => process.env.TZ || HERE;

let zones = new Map<number, string | undefined>();
onWrite((kind) => {
  if (!kind || kind === 'shop') zones = new Map();
});

/** A shop that has never told where it stands is taken to be near the others of its business. */
export function zoneOf({ unitId, shopId }: Pick<Session, 'unitId' | 'shopId'>) {
  if (!zones.has(shopId)) {
    const zone = value<string>(
      `SELECT json_extract(data, '$.timeZone') zone FROM rec
       WHERE kind = 'shop' AND unitId = ? AND zone <> '' ORDER BY id = ? DESC, id LIMIT 1`,
      unitId,
      shopId,
    );
    zones.set(shopId, zone);
  }
  return zones.get(shopId) ?? zoneNow();
}

/**
 * Answers are worked out one after the other, each by the clock of the shop that it is about. What goes on after an
 * `await` is by this computer's again.
 */
export function atShop<Answer>(
  shop: Pick<Session, 'unitId' | 'shopId'>,
  work: () => Answer,
): Answer {
  const before = zoneNow();
  const zone = zoneOf(shop);
  if (zone === before) return work();
  process.env.TZ = zone;
  try {
    return work();
  } finally {
    process.env.TZ = before;
  }
}

const minutesBehind = (shop: Pick<Session, 'unitId' | 'shopId'>) =>
  atShop(shop, () => new Date().getTimezoneOffset());

/** The shop of a business in which a day begins last, and ends. */
export const lastShop = ({ unitId, shopId }: Pick<Session, 'unitId' | 'shopId'>) =>
  rows<{ shopId: number }>(
    "SELECT id shopId FROM rec WHERE kind = 'shop' AND unitId = ? AND flag = 1",
    unitId,
  )
    .map((shop) => ({ unitId, ...shop }))
    .reduce((last, shop) => (minutesBehind(shop) > minutesBehind(last) ? shop : last), {
      unitId,
      shopId,
    });

export function isTimeZone(name: unknown): name is string {
  try {
    return (
      /^[A-Z]/i.test(String(name)) && Boolean(Intl.DateTimeFormat('en', { timeZone: String(name) }))
    );
  } catch {
    return false;
  }
}

const RIGHT_MS = 5 * 60_000;

/** What browsers say that hide where they are: no shop stands there. */
const NOWHERE = /^(UTC|GMT|Etc\/)/;

/**
 * Who is the first to log in shows by his device where the shop stands. A clock that somebody has set by hand to the
 * time on his wall is hours off in a time zone that isn't the shop's.
 */
export function learnTimeZone(
  { timeZone, deviceTime }: Fields<'timeZone' | 'deviceTime'>,
  staff: Pick<Session, 'unitId' | 'shopId'>,
) {
  const session = staff as Session;
  const { id, timeZone: known } = get('shop', staff.shopId, staff);
  const isWrong = Math.abs(Date.now() - Number(deviceTime)) > RIGHT_MS;
  if (known || isWrong || !isTimeZone(timeZone) || NOWHERE.test(timeZone)) return;
  const accounts = atShop(staff, () =>
    records('account', { shopId: id }, session).map((account) => ({
      id: account.id,
      made: new Date(account.createdDate.replace(' ', 'T')),
    })),
  );
  annotate('shop', id, { timeZone }, session);
  // The books begin on the day on which they were made, which is the shop's own by now.
  atShop(staff, () => {
    for (const { id: accountId, made } of accounts)
      annotate('account', accountId, { createdDate: timeText(made) }, session);
  });
}
