import type { Fields } from '../forms/form';
import type { Session } from '../people/session';
import { askFirst } from './consent';
import type { Rec } from './record';
import type { Kind } from './recordFields';

/** What one has to know before these records of a kind are stopped, as sentences. */
type Warn = (stopped: Rec[], session: Session) => string[];

const WARNINGS = new Map<Kind, Warn>();
let stopped = new Map<Kind, Rec[]>();

/** Whoever stops records of the kind is asked first, whichever way he does it. */
export const beforeStop = (kind: Kind, warn: Warn) => void WARNINGS.set(kind, warn);

export function noteChange(kind: Kind, before: Rec, after: Rec) {
  if (before.flag !== 1 || after.flag !== 0 || !WARNINGS.has(kind)) return;
  const known = stopped.get(kind);
  if (known) known.push(after);
  else stopped.set(kind, [after]);
}

/** Does what a form asks, unless it stops something of which its sender doesn't know enough. */
export function askedBeforeStopping<Answer>(
  form: Fields<'consent'>,
  session: Session,
  work: () => Answer,
) {
  stopped = new Map();
  const answer = work();
  const warnings = [...stopped].flatMap(([kind, records]) =>
    (WARNINGS.get(kind) as Warn)(records, session),
  );
  stopped = new Map();
  askFirst(warnings, form);
  return answer;
}
