import { rows, transaction } from './db';
import { insert, type Rec, update } from './record';
import type { Session } from './session';
import { finishTask, type JobType } from './tasks';

/** Does the next part, behind this record, and gives the one with which it ended; 0 when all is done. */
type Part = (after: number, session: Session) => number;

const KIND = 'longWork';
/** Between two parts the requests of the tills get their turn. */
const PAUSE_MS = 20;

const works = new Map<string, Part>();

/** What concerns more records than one request may keep the server busy with. */
export const longWork = (jobType: JobType, part: Part) => works.set(jobType, part);

/** Does the first part at once and says whether that was all; the rest follows while others work. */
export function beginLongWork(jobType: JobType, session: Session) {
  const after = works.get(jobType)?.(0, session) ?? 0;
  if (after) insert(KIND, { jobType, after }, session);
  return !after;
}

function doPart({ id, jobType, after, unitId, shopId, createdBy: userId }: Rec) {
  const session: Session = { id: '', unitId, shopId, userId, isBoss: true, origin: '' };
  const next = works.get(jobType)?.(after, session) ?? 0;
  update(KIND, id, { after: next, flag: next ? 1 : 0 }, session);
  if (!next) finishTask(jobType, session);
}

let isWorking = false;

/** Goes on with what was begun, also before the last start. */
export async function doLongWork() {
  if (isWorking) return;
  isWorking = true;
  try {
    for (;;) {
      const [waiting] = rows<{ data: string }>(
        `SELECT data FROM rec WHERE kind = '${KIND}' AND flag = 1 ORDER BY id LIMIT 1`,
      );
      if (!waiting) return;
      transaction(() => doPart(JSON.parse(waiting.data)));
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    }
  } finally {
    isWorking = false;
  }
}
