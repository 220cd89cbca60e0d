import type { Session } from '../people/session';
import { onWrite } from './db';

/** What records say of people and goods, and not everybody reads. */
export type Part = 'suppliers' | 'customers' | 'numbers' | 'brands';
export type Reader = Pick<Session, 'unitId'> & Partial<Pick<Session, 'userId'>>;
type Sight = (session: Session) => boolean;

let sights: Record<Part, Sight> | undefined;
/** The rights, which build on records, say who reads what. */
export const showPeople = (rules: Record<Part, Sight>) => {
  sights = rules;
};

let known = new WeakMap<Reader, Partial<Record<Part, boolean>>>();
onWrite((kind) => {
  if (['', 'role', 'hr_staff'].includes(kind)) known = new WeakMap();
});

/** Whether somebody may read it. A list asks it for each of its rows. */
export function sees(part: Part, session: Reader) {
  const answers = known.get(session) ?? {};
  known.set(session, answers);
  answers[part] ??= sights?.[part](session as Session) ?? true;
  return answers[part];
}
