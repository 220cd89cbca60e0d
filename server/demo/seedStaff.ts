/*
 * Writes thirty days of attendance for the given people, each record under the shop of the person
 * concerned. One random sequence runs through all people and days, so their order shapes the
 * outcome.
 */
import { saveParam } from '../core/params';
import { seededRandom } from '../core/random';
import { dateText, insert, type Rec, timeText } from '../core/records/record';
import type { Unit } from './seedUnit';

const DAY_MS = 24 * 60 * 60 * 1000;
const DAYS = 30;

const clock = (hour: number, minute: number) =>
  [hour, minute, 0].map((part) => String(part).padStart(2, '0')).join(':');

/** A month in which people came and went, now and then late or without signing out. */
export function seedAttendance({ session }: Unit, people: Rec<'hr_staff'>[]) {
  // The fixed seed repeats the same pattern on each run. Adding or removing a draw changes
  // everything after it.
  const random = seededRandom(7);
  saveParam('system', 0, 'rofa_attendance_version', 'app', session);
  const createdDate = timeText(new Date(Date.now() - DAYS * DAY_MS));
  for (const { id: staffId, userName: nickName, shopId } of people) {
    const own = { ...session, shopId };
    const attendee = insert('attendee', { nickName, staffId, rem: '', createdDate }, own);
    // Counts from 30 days ago down to yesterday, so today has no record.
    for (let daysAgo = DAYS; daysAgo > 0; daysAgo -= 1) {
      if (random.int(0, 6) === 0) continue;
      const bizDate = dateText(new Date(Date.now() - daysAgo * DAY_MS));
      // Only a drawn 0 makes the hour 9 instead of 8: a 0 followed by 25 gives 09:25:00.
      const inTime = `${bizDate} ${clock(random.int(0, 9) ? 8 : 9, random.int(10, 58))}`;
      const outTime = `${bizDate} ${clock(random.int(0, 9) ? 18 : 17, random.int(1, 50))}`;
      const isSignedOut = random.int(0, 14) > 0;
      // Without signing out, the record has no outTime at all.
      const times = { inTime, ...(isSignedOut && { outTime }) };
      insert('attendance', { bizDate, attendeeId: attendee.id, ...times }, own);
    }
  }
}
