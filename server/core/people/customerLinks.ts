import { randomUUID } from 'node:crypto';
import { row, run } from '../records/db';
import type { Rec } from '../records/record';
import type { Kind } from '../records/recordFields';

/**
 * The token by which a customer finds a record on his phone: no address tells a number that others
 * follow. With a `proof`, such as his number, it is good as long as the record has that.
 */
export function linkTo(kind: Kind, id: number, proof = '') {
  run('INSERT OR IGNORE INTO customerLink VALUES(?, ?, ?, ?)', randomUUID(), kind, id, proof);
  const found = row<{ token: string }>(
    'SELECT token FROM customerLink WHERE kind = ? AND id = ? AND proof = ?',
    kind,
    id,
    proof,
  );
  return String(found?.token);
}

/** What a token of one of these kinds leads to. */
export function linked<K extends Kind>(token: unknown, ...kinds: K[]) {
  const found = row<{ kind: K; proof: string; data: string }>(
    `SELECT link.kind, proof, data FROM customerLink link JOIN rec ON rec.id = link.id
     WHERE token = ? AND link.kind IN (SELECT value FROM json_each(?))`,
    String(token ?? ''),
    JSON.stringify(kinds),
  );
  return found && { ...found, record: JSON.parse(found.data) as Rec<K> };
}

/** Phones that know these tokens find another record by them from now on. One that has its own keeps it. */
export const moveLinks = (kind: Kind, from: number, to: number) =>
  run('UPDATE OR IGNORE customerLink SET id = ? WHERE kind = ? AND id = ?', to, kind, from);

/** What has proved something proves nothing any more; the record's plain address stays. */
export const endProofsFor = (kind: Kind, id: number) =>
  run("DELETE FROM customerLink WHERE kind = ? AND id = ? AND proof <> ''", kind, id);
