import type { Session } from '../people/session';
import { find, type Rec, records, update } from '../records/record';

/** What the unit sells; some people chose for themselves before it was known for all. */
export const industryOf = (session: Session): number | undefined =>
  find('hr_staff', session.userId, session)?.extProps?.commonIndustry ??
  find('unit', session.unitId, session)?.commonIndustry;

function forgetOwn({ id, extProps }: Rec<'hr_staff'>, session: Session) {
  if (extProps?.commonIndustry === undefined) return;
  update('hr_staff', id, { extProps: { ...extProps, commonIndustry: undefined } }, session);
}

/** From now on it holds for everybody. */
export function setIndustry(commonIndustry: number, session: Session) {
  update('unit', session.unitId, { commonIndustry }, session);
  for (const staff of records('hr_staff', { flag: '0,1' }, session)) forgetOwn(staff, session);
}

/** The first choice is that of the unit. Another one clears its goods, which only the boss may do. */
export function chooseIndustry(industry: number, session: Session) {
  const known = find('unit', session.unitId, session)?.commonIndustry;
  const staff = find('hr_staff', session.userId, session);
  if (!known) setIndustry(industry, session);
  else if (staff) forgetOwn(staff, session);
}
