import { KINDS } from './billKinds';
import { rows, run } from './db';
import { update } from './record';
import type { Session } from './session';

const CLEARED = [
  ...Object.keys(KINDS),
  'pend',
  'withdrawal',
  'dres_style',
  'dres_style_detail',
  'dres_shop_sku',
];

/** The unit begins anew: its people, customers and settings stay, its goods and bills are gone. */
export function resetUnit(session: Session) {
  const { unitId } = session;
  const cleared = rows<{ id: number; kind: string }>(
    `SELECT id, kind FROM rec
     WHERE unitId = ? AND flag = 1 AND kind IN (SELECT value FROM json_each(?))`,
    unitId,
    JSON.stringify(CLEARED),
  );
  for (const { id, kind } of cleared) update(kind, id, { flag: 0 }, session);
  run('DELETE FROM line WHERE unitId = ?', unitId);
  run('DELETE FROM flow WHERE bill IN (SELECT id FROM rec WHERE unitId = ?)', unitId);
}
