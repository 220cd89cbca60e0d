import { CHANGED_MEANWHILE } from '../../../src/net/changedMeanwhile';
import type { Fields } from '../forms/form';
import { refuse, type Session } from '../people/session';
import { row } from './db';
import { wasSent } from './once';

type Named = Fields<'id' | 'ver' | 'relBillId' | 'relBillVer'>;
type Seen = Fields<'main' | 'userCust' | 'org' | 'list' | 'seen' | 'hashKey'> & Named;

/** The records on which a form acts, each with the version that its sender has on the screen. */
function recordsSeen({ main, userCust, org, list, seen, ...form }: Seen) {
  const parts: (Named | undefined)[] = [form, main, userCust, org, list, seen].flat();
  return parts.flatMap((part) => [
    { id: Number(part?.id), ver: Number(part?.ver) },
    { id: Number(part?.relBillId), ver: Number(part?.relBillVer) },
  ]);
}

export const refuseOutdated = (what = '内容'): never =>
  refuse(`${what}已被他人修改，请重新打开后再试`, CHANGED_MEANWHILE);

/**
 * Who acts on a record acts on what he saw: it must not have changed since. A form that says no version
 * passes, and so does a repetition, which only gets its first answer.
 */
export function checkSeen(form: Seen, session: Session) {
  for (const { id, ver } of recordsSeen(form)) {
    if (!id || !ver) continue;
    // A suspended bill may have been put aside once more without anybody hearing of it. Of a cancelled
    // one the method itself says what became of it.
    const now = row<{ ver: number }>(
      `SELECT json_extract(data, '$.ver') ver FROM rec
       WHERE id = ? AND unitId = ? AND kind <> 'pend'
         AND (json_extract(data, '$.billNo') IS NULL OR json_extract(data, '$.flag') IS NOT -1)`,
      id,
      session.unitId,
    );
    if (now && now.ver !== ver && !wasSent(form, session)) refuseOutdated();
  }
}
