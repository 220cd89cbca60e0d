import { createHash } from 'node:crypto';
import { findPicture } from '../documents/pictures';
import type { Session } from '../people/session';
import { atShop } from '../places/shopClock';
import { rows, transaction } from '../records/db';
import { find, insert, type Rec, records, update } from '../records/record';
import type { Kind } from '../records/recordFields';

/** Says what came of a record that an outside service had to look at. */
type Decide<K extends Kind = Kind> = (record: Rec<K>, session: Session) => void;

const DECIDED_AFTER_MS = 60_000;

const decisions = new Map<Kind, Decide>();

/** Banks and the merchant service take their time, and this server plays them. */
export const decidesLater = <K extends Kind>(kind: K, decide: Decide<K>) =>
  decisions.set(kind, decide as Decide);

/** Hands a record over; what was said of an earlier form of it no longer counts. */
export function submitOutside(kind: Kind, recordId: number, session: Session) {
  for (const { id } of records('outsideWork', { recordId, flag: 1 }, session)) {
    update('outsideWork', id, { flag: 0 }, session);
  }
  const due = Date.now() + DECIDED_AFTER_MS;
  insert('outsideWork', { what: kind, recordId, due }, session);
}

/** Has all decided that is due by then. */
export function decideOutside(until = Date.now()) {
  const waiting = rows<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'outsideWork' AND flag = 1",
  );
  for (const { data } of waiting) {
    const {
      id,
      what,
      recordId,
      due,
      unitId,
      shopId,
      createdBy: userId,
    }: Rec<'outsideWork'> = JSON.parse(data);
    if (due > until) continue;
    const session: Session = { id: '', unitId, shopId, userId, isBoss: true, origin: '' };
    const decide = () => {
      update('outsideWork', id, { flag: 0 }, session);
      const record = find(what, recordId, session);
      // Another one may have taken its place meanwhile.
      if (record?.flag === 1) decisions.get(what)?.(record, session);
    };
    atShop(session, () => transaction(decide));
  }
}

/** Whoever checks documents notices when one photo was sent in the place of two. */
export function hasPhotoTwice(docIds: string[]) {
  const contents = docIds.flatMap((id) => {
    const picture = findPicture(id);
    return picture ? createHash('sha256').update(picture.content).digest('hex') : [];
  });
  return new Set(contents).size < contents.length;
}
