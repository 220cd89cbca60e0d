import type { Session } from '../people/session';
import { atShop } from '../places/shopClock';
import { isDbOpen, rows, transaction } from '../records/db';
import { insert, type Rec, records, update } from '../records/record';
import { finishTask, isJob, type JobType } from './tasks';

/** Does the next part, from where the last one ended, and says where it ended; 0 when all is done. */
type Part<Place, Found> = (after: Place | 0, session: Session, found: Found) => Place | 0;

/** What another thread has to find out for a part, while the requests go on. */
type Search<Found> = (session: Session) => Promise<Found>;

type Work = JobType | 'suggestions' | 'photoColors' | 'newSkus';

const KIND = 'longWork';
const PAUSE_MS = 20;

/** Between two parts the requests of the tills get their turn. */
export const tillsTurn = () => new Promise((resolve) => setTimeout(resolve, PAUSE_MS));

const works = new Map<string, Part<unknown, unknown>>();
const searches = new Map<string, Search<unknown>>();

/** What concerns more records than one request may keep the server busy with. */
export function longWork<Place = number, Found = undefined>(
  jobType: Work,
  part: Part<Place, Found>,
  search?: Search<Found>,
) {
  works.set(jobType, part as Part<unknown, unknown>);
  if (search) searches.set(jobType, search);
  else searches.delete(jobType);
}

/** Leaves all of it to the time between the requests. What is still to do of the last time isn't done. */
export function planLongWork(jobType: Work, session: Session) {
  const { userId: createdBy, shopId } = session;
  const same = { jobType, createdBy, shopId, flag: 1 };
  for (const { id } of records(KIND, same, session)) update(KIND, id, { flag: 0 }, session);
  insert(KIND, { jobType, after: 0 }, session);
}

/** Does the first part at once and says whether that was all; the rest follows while others work. */
export function beginLongWork(jobType: Work, session: Session) {
  const after = works.get(jobType)?.(0, session, undefined) ?? 0;
  if (after) insert(KIND, { jobType, after }, session);
  return !after;
}

/** Leaves parts that are known already to the time right after this request. */
export function leaveWork<Place>(jobType: Work, parts: Place[], session: Session) {
  for (const after of parts) insert(KIND, { jobType, after }, session);
  setTimeout(() => {
    doLongWork().catch((error) => console.error('Long work failed:', error));
  });
}

/** Does those parts at once that somebody needs before their turn. */
export function hurryWork<Place>(
  jobType: Work,
  isNeeded: (after: Place) => boolean,
  session: Session,
) {
  for (const part of waitingWork(jobType, session)) if (isNeeded(part.after)) doPart(part);
}

export const waitingWork = (jobType: Work, session: Session) =>
  records(KIND, { jobType, flag: 1 }, session);

const starterOf = ({ unitId, shopId, createdBy: userId }: Rec<'longWork'>): Session => ({
  id: '',
  unitId,
  shopId,
  userId,
  isBoss: true,
  origin: '',
});

function doPart(work: Rec<'longWork'>, found?: unknown) {
  const { id, jobType, after } = work;
  const session = starterOf(work);
  atShop(session, () => {
    const next = works.get(jobType)?.(after, session, found) ?? 0;
    update(KIND, id, { after: next, flag: next ? 1 : 0 }, session);
    if (!next && isJob(jobType)) finishTask(jobType, session);
  });
}

let isWorking = false;

/** Goes on with what was begun, also before the last start. What fails is tried again next time, after the rest. */
export async function doLongWork() {
  if (isWorking) return;
  isWorking = true;
  const failed: number[] = [];
  const errors: unknown[] = [];
  try {
    while (isDbOpen()) {
      const [waiting] = rows<{ data: string }>(
        // Old photos can take an hour, and nobody waits for them.
        `SELECT data FROM rec WHERE kind = '${KIND}' AND flag = 1
         AND id NOT IN (SELECT value FROM json_each(?))
         ORDER BY json_extract(data, '$.jobType') = 'photoColors', id LIMIT 1`,
        JSON.stringify(failed),
      );
      if (!waiting) break;
      const part: Rec<'longWork'> = JSON.parse(waiting.data);
      try {
        const found = await searches.get(part.jobType)?.(starterOf(part));
        if (!isDbOpen()) break;
        transaction(() => doPart(part, found));
      } catch (error) {
        failed.push(part.id);
        errors.push(error);
      }
      await tillsTurn();
    }
  } finally {
    isWorking = false;
  }
  if (errors.length) throw errors[0];
}
