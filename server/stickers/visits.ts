import { run, value } from '../core/records/db';
import { dateText, daysAgo } from '../core/records/record';

/** What is counted beside a sticker's functions: that somebody has opened its page. */
export const OPENING = 'open';

/** Counts what customers do with a sticker, by the day. */
export function countVisit(code: string, what: string, day = dateText(), num = 1) {
  run(
    'INSERT INTO counter VALUES(?1, ?2) ON CONFLICT DO UPDATE SET num = num + ?2',
    `sticker ${code} ${what} ${day}`,
    num,
  );
}

export function visits(code: string, what: string) {
  const name = `sticker ${code} ${what} `;
  const yesterday = daysAgo(1);
  return {
    totalCnt:
      value('SELECT sum(num) FROM counter WHERE name > ? AND name < ?', name, `${name}~`) ?? 0,
    yesterdayCnt: value('SELECT num FROM counter WHERE name = ?', name + yesterday) ?? 0,
  };
}
