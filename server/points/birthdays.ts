import dayjs from 'dayjs';
import { lunarCalendar } from '../../src/components/picker/lunarCalendar';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { dateText } from '../core/records/record';

export interface Birth {
  id: number;
  flag: number;
  birthday: string | null;
  /** The lunar date, of those who celebrate by that calendar. */
  birthMd: string | null;
}

/** A lunar date that he no longer celebrates by may still be noted. */
const LUNAR = `CASE WHEN CAST(ifnull(json_extract(data, '$.birthLunarFlag'), 1) AS INTEGER) = 1
  THEN nullif(json_extract(data, '$.birthMd'), '') END`;

/** Who was born on 29 February celebrates a day earlier in other years. */
function solarIn(year: number, birthday: string) {
  const [, month, day] = birthday.split('-').map(Number);
  const lastDay = new Date(year, month, 0).getDate();
  return dateText(new Date(year, month - 1, Math.min(day, lastDay)));
}

function lunarIn(year: number, birthMd: string) {
  // Leap months are negative; most years have only the month before.
  const [, month, day] = (/-(\d+)-(\d+)$/.exec(birthMd) ?? []).map(Number);
  const date = Math.min(day, lunarCalendar.daysOf(year, month));
  return dateText(lunarCalendar.toSolar([year, month, date]));
}

/** The first birthday from a day on. */
export function nextBirthday({ birthday, birthMd }: Birth, today = dateText()) {
  if (!birthMd && !birthday) return;
  const year = Number(today.slice(0, 4));
  // A lunar year ends weeks after the solar one.
  for (const one of birthMd ? [year - 1, year, year + 1] : [year, year + 1]) {
    const day = birthMd ? lunarIn(one, birthMd) : solarIn(one, String(birthday));
    if (day >= today) return day;
  }
}

/** The month, week or day in which somebody has his next birthday; the one that runs counts still. */
export function birthdayPeriod(unit: unknown, birth: Birth | undefined, today: string) {
  const around = (middle: string) => {
    const date = dayjs(middle);
    if (Number(unit) === 1) return [date.startOf('month'), date.endOf('month')];
    if (Number(unit) !== 4) return [date, date];
    const monday = date.subtract((date.day() + 6) % 7, 'day');
    return [monday, monday.add(6, 'day')];
  };
  const [from] = around(today);
  const day = birth && nextBirthday(birth, from.format('YYYY-MM-DD'));
  return day ? around(day).map((date) => date.format('YYYY-MM-DD')) : undefined;
}

/** Of those who told theirs. */
const birthsWhere = (condition: string, ...values: (string | number)[]) =>
  rows<Birth>(
    `SELECT id, flag, json_extract(data, '$.birthday') birthday, ${LUNAR} birthMd
     FROM rec ${condition} AND kind = 'sc_user_cust'
       AND length(json_extract(data, '$.birthday')) >= 10`,
    ...values,
  );

/** The birthdays of customers. */
export function birthsOf(ids: number[]) {
  const found = birthsWhere('WHERE id IN (SELECT value FROM json_each(?))', JSON.stringify(ids));
  return new Map(found.map((birth) => [birth.id, birth]));
}

const IN_YEAR = "substr(json_extract(data, '$.birthday'), 6, 5)";
const DAY_MS = 86_400_000;

/** The days between two, as "12-24". Who was born on 29 February celebrates with those of the 28th. */
function daysOfYear(from: string, to: string) {
  const days = new Set<string>();
  const first = Date.parse(from);
  const last = Math.min(Date.parse(to), first + 366 * DAY_MS);
  for (let day = first; day <= last; day += DAY_MS) {
    days.add(new Date(day).toISOString().slice(5, 10));
  }
  if (days.has('02-28')) days.add('02-29');
  return JSON.stringify([...days]);
}

/** The customers who have their next birthday, seen from a day, between two days, the earliest first. */
export function birthdaysBetween(
  from: string,
  to: string,
  { unitId }: Pick<Session, 'unitId'>,
  today = dateText(),
) {
  // Thousands of customers share a few hundred birthdays.
  const days = new Map<string, string>();
  function dayOf(birth: Birth) {
    const { birthday, birthMd } = birth;
    const celebrated = `${birthMd ? 'lunar' : ''}${String(birthMd || birthday).replace(/^\d+/, '')}`;
    const day = days.get(celebrated) ?? nextBirthday(birth, today) ?? '';
    days.set(celebrated, day);
    return day;
  }
  const births = [
    ...birthsWhere(
      `INDEXED BY rec_by_birthday WHERE ${IN_YEAR} IN (SELECT value FROM json_each(?)) AND unitId = ?`,
      daysOfYear(from > today ? from : today, to),
      unitId,
    ),
    ...birthsWhere(
      "INDEXED BY rec_by_moon WHERE json_extract(data, '$.birthMd') <> '' AND unitId = ?",
      unitId,
    ),
  ];
  return [...new Map(births.map((birth) => [birth.id, birth])).values()]
    .map((birth) => ({ id: birth.id, flag: birth.flag, day: dayOf(birth) }))
    .filter(({ day }) => day && day >= from && day <= to)
    .sort((a, b) => a.day.localeCompare(b.day) || a.id - b.id);
}
