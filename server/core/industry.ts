import { find, records, update } from './record';
import type { Session } from './session';

/** What the unit sells; some people chose for themselves before it was known for all. */
export const industryOf = (session: Session): number | undefined =>
  find('hr_staff', session.userId, session)?.extProps?.commonIndustry ??
  find('unit', session.unitId, session)?.commonIndustry;

/** From now on it holds for everybody. */
export function setIndustry(commonIndustry: number, session: Session) {
  update('unit', session.unitId, { commonIndustry }, session);
  for (const { id, extProps } of records('hr_staff', { flag: '0,1' }, session)) {
    if (extProps?.commonIndustry === undefined) continue;
    update('hr_staff', id, { extProps: { ...extProps, commonIndustry: undefined } }, session);
  }
}
