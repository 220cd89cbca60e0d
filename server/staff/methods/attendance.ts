import { randomUUID } from 'node:crypto';
import { Features } from '../../../src/core/rights/Features';
import { plainName } from '../../../src/core/texts/plainName';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { needShops } from '../../core/people/giving';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import {
  annotate,
  dateText,
  find,
  get,
  insert,
  listRecords,
  pageOf,
  type Rec,
  records,
  timeText,
  update,
} from '../../core/records/record';
import { visitorAddress } from '../../core/visitorAddress';

/** Begin and end of work in a shop. */
const STANDARD_RULES = { begin: '09:00', end: '18:00' };

/** The day from which a rule holds; one without held always. */
const firstDayOf = ({ since = '' }: Rec<'attendanceRule'>): string => since;

/** Other hours make nobody late on a day that is over. */
const ruleOn = (day: string, shopId: number, session: Session) =>
  records('attendanceRule', { shopId }, session)
    .filter((rule) => firstDayOf(rule) <= day)
    .sort((a, b) => firstDayOf(a).localeCompare(firstDayOf(b)))
    .at(-1);

const rulesOn = (day: string, shopId: number, session: Session) => {
  const { begin, end } = { ...STANDARD_RULES, ...ruleOn(day, shopId, session) };
  return { begin, end };
};

const shopIn = ({ shopId }: Fields<'shopId'>, session: Session) =>
  get('shop', Number(shopId) || session.shopId, session);

/** The same for whoever decides about its staff. */
function ownShopIn(form: Fields<'shopId'>, session: Session) {
  const shop = shopIn(form, session);
  needShops([shop.id], session);
  return shop;
}

/** Who else has signed in that day with the phone of somebody: its battery may have been the only full one. */
const alsoBy = (day: Rec<'attendance'>, days: Rec<'attendance'>[], session: Session): string[] =>
  days
    .filter(({ id, phones = [] }) => {
      const isSame = phones.some((phone: string) => day.phones?.includes(phone));
      return id !== day.id && isSame;
    })
    .map(({ attendeeId }) => get('attendee', attendeeId, session).nickName);

/** The attendance of one day: whoever signed in has his row there, also after he has left the list. */
const stat: HandlerOf<'vx-mdm-attendance-stat'> = ({ bizDate, shopId, ...form }, session) => {
  const date = String(bizDate).slice(0, 10);
  const days = records('attendance', { bizDate: date }, session);
  const signedIn = new Set(days.map(({ attendeeId }) => attendeeId));
  const people = records('attendee', {}, session).filter((person) => {
    if (Number(shopId) && person.shopId !== Number(shopId)) return false;
    const hasLeft = person.flag !== 1 || find('hr_staff', person.staffId, session)?.flag === 0;
    const wasExpected = !hasLeft && person.createdDate.slice(0, 10) <= date;
    return wasExpected || signedIn.has(person.id);
  });
  const shown = pageOf(people, form);
  return {
    total: people.length,
    rows: shown.map(({ id, nickName, shopId: at }) => {
      const day = days.find(({ attendeeId }) => attendeeId === id);
      const shopName = get('shop', at, session).name;
      const phoneOf = day ? alsoBy(day, days, session) : [];
      return { id, nickName, shopName, inTime: day?.inTime, outTime: day?.outTime, phoneOf };
    }),
  };
};

const clock = (time?: string) => time?.slice(11, 16);

/** When the work of a day ends by the rules, and until when people go home: halfway to its next beginning. */
function endOf(bizDate: string, { begin, end }: typeof STANDARD_RULES) {
  const timeOn = (daysLater: number, time: string) => {
    const date = new Date(`${bizDate}T${time}:00`);
    date.setDate(date.getDate() + daysLater);
    return date;
  };
  const ofWork = timeOn(end > begin ? 0 : 1, end);
  const ofDay = new Date((ofWork.getTime() + timeOn(1, begin).getTime()) / 2);
  return { ofWork: timeText(ofWork), ofDay: timeText(ofDay) };
}

/** Each day of a month on which somebody was there, with what the rules say of it. */
const month: Handler = ({ id, month: asked }, session) => {
  const person = get('attendee', id, session);
  const days = records('attendance', { attendeeId: person.id }, session)
    .filter(({ bizDate }) => bizDate.startsWith(String(asked).slice(0, 7)))
    .sort((a, b) => a.bizDate.localeCompare(b.bizDate));
  return {
    rows: days.map(({ bizDate, inTime, outTime }) => {
      const rules = rulesOn(bizDate, person.shopId, session);
      const { ofWork, ofDay } = endOf(bizDate, rules);
      return {
        bizDate,
        inTime,
        outTime,
        isLate: (clock(inTime) ?? '') > rules.begin,
        isEarly: Boolean(outTime) && outTime < ofWork,
        isMissing: !outTime && bizDate < dateText() && ofDay < timeText(),
      };
    }),
  };
};

const saveEmployee: HandlerOf<'vx-mdm-attendance-saveEmployee'> = (
  { id, staffId, rem, flag },
  session,
) => {
  const person = get('attendee', id, session);
  needShops([person.shopId], session);
  if (staffId) get('hr_staff', staffId, session);
  const fields = {
    ...(staffId !== undefined && { staffId: Number(staffId) || 0 }),
    ...(rem !== undefined && { rem: String(rem) }),
    ...(flag !== undefined && { flag: Number(flag) }),
  };
  return { val: update('attendee', person.id, fields, session).id };
};

/** A time of day as people type it, also with the colon of a Chinese keyboard. */
function timeOfDay(typed: unknown) {
  const time = String(typed ?? '')
    .replace('：', ':')
    .padStart(5, '0');
  return /^([01]\d|2[0-3]):[0-5]\d$/.test(time) ? time : refuse('时间格式如 09:00');
}

const saveRules: Handler<Fields<'shopId' | 'begin' | 'end'>> = (form, session) => {
  const shop = ownShopIn(form, session);
  const begin = timeOfDay(form.begin);
  const end = timeOfDay(form.end);
  if (begin === end) refuse('下班时间须晚于上班时间');
  const since = dateText();
  const known = ruleOn(since, shop.id, session);
  if (known?.since === since) update('attendanceRule', known.id, { begin, end }, session);
  else insert('attendanceRule', { shopId: shop.id, begin, end, since }, session);
  return { val: 1 };
};

/** Whoever knows the address can sign in, so it can't be guessed. */
function codeOf(shop: Rec<'shop'>, session: Session): string {
  if (shop.attendanceKey) return shop.attendanceKey;
  return annotate('shop', shop.id, { attendanceKey: randomUUID() }, session).attendanceKey;
}

const code: Handler<Fields<'shopId'>> = (form, session) => {
  const shop = ownShopIn(form, session);
  return {
    val: visitorAddress(session, `/web/attendance?key=${codeOf(shop, session)}`),
    name: shop.name,
  };
};

/** Anybody who reads the code on the wall can invent names; no shop has as many new people in a day. */
const MOST_NEW_A_DAY = 30;

const SAME_TAP_MS = 5_000;
const SAME_SCAN_MS = 10 * 60_000;

/**
 * The first scan of a day is the coming, the last one the going, also after midnight. Who scans again within minutes is asked
 * first: nothing comes back then. Who pressed the button twice hears once more what he has done.
 */
export function signIn(
  shop: Rec<'shop'>,
  name: string,
  now = new Date(),
  { phone = '', isSure = false } = {},
) {
  const session: Session = {
    id: '',
    unitId: shop.unitId,
    shopId: shop.id,
    userId: 0,
    isBoss: false,
    origin: '',
  };
  const here = records('attendee', { shopId: shop.id }, session);
  const known = here.find(({ nickName }) => plainName(nickName) === plainName(name));
  const isListed = known?.flag === 1;
  const listedDate = dateText(now);
  const isNew = ({ flag, listedDate: since, createdDate }: Rec<'attendee'>) =>
    flag === 1 && (since ?? createdDate).startsWith(listedDate);
  // Whom the shop takes off its list makes room.
  if (!isListed && here.filter(isNew).length >= MOST_NEW_A_DAY) {
    return '今天新登记的姓名过多，请联系店长';
  }
  const person = known ?? insert('attendee', { nickName: name, rem: '', staffId: 0 }, session);
  // Whoever was taken off the list and works here again is on it again.
  if (person.flag !== 1) update('attendee', person.id, { flag: 1, listedDate }, session);
  const time = timeText(now);
  const scansOf = (day: string): Rec<'attendance'> | undefined =>
    records('attendance', { bizDate: day, attendeeId: person.id }, session)[0];
  const yesterday = dateText(new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1));
  const isNight = time < endOf(yesterday, rulesOn(yesterday, shop.id, session)).ofDay;
  const bizDate = time.slice(0, 10);
  const today = (isNight && scansOf(yesterday)) || scansOf(bizDate);
  const last = today?.outTime ?? today?.inTime;
  const done = (isOut: boolean, at: string) =>
    `${name}，${isOut ? '下班' : '上班'}打卡成功：${clock(at)}`;
  if (last && !isSure) {
    const sinceMs = now.getTime() - Date.parse(last);
    if (sinceMs < SAME_TAP_MS) return done(Boolean(today?.outTime), last);
    if (sinceMs < SAME_SCAN_MS) return;
  }
  const phones = [...new Set([...(today?.phones ?? []), phone].filter(Boolean))];
  if (today) update('attendance', today.id, { outTime: time, phones }, session);
  else insert('attendance', { bizDate, attendeeId: person.id, inTime: time, phones }, session);
  return done(Boolean(today), time);
}

export default {
  'vx-mdm-attendance-stat': stat,
  'vx-mdm-attendance-findEmployees': (form, session) =>
    listRecords('attendee', { ...form, flag: 1 }, session, {
      ofShop: true,
      orderBy: 'id',
      each: (person) => ({
        ...person,
        staffName: find('hr_staff', person.staffId, session)?.userName,
      }),
    }),
  'vx-mdm-attendance-saveEmployee': allow(Features.staff.edit, saveEmployee),
  'vx-mdm-attendance-month': month,
  'vx-mdm-attendance-rules': (form, session) =>
    rulesOn(dateText(), shopIn(form, session).id, session),
  'vx-mdm-attendance-saveRules': allow(Features.staff.edit, saveRules),
  'vx-mdm-attendance-code': allow(Features.staff.edit, code),
} satisfies Handlers;
