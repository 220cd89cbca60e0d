/*
 * Gives plain customers and suppliers the details that set them apart. A customer's position in
 * the list decides what it gets, so the result depends on the order in which the records are
 * returned. The first twenty stay in use and get no birthday of this week, while the many after
 * them supply those cases at intervals.
 */
import { lunarCalendar } from '../../src/components/picker/lunarCalendar';
import { dateText, insert, type Rec, records, update } from '../core/records/record';
import type { Unit } from './seedUnit';

const DAY_MS = 24 * 60 * 60 * 1000;
const FIRST_OF_MANY = 20;

/**
 * The birthday is stored as the solar date, and birthMd keeps the lunar one without padding. Index
 * 4 gives lunar 1974-5-5.
 */
function lunarBirth(year: number, month: number, day: number) {
  const birthday = dateText(lunarCalendar.toSolar([year, month, day]));
  return { birthday, birthMd: [year, month, day].join('-'), birthLunarFlag: 1 };
}

/** This week's birthdays, of somebody born thirty years ago. */
function birthdayIn(days: number) {
  // Thirty years before a leap year is never a leap year, so 29 February would not exist there and
  // becomes the 28th.
  const [year, ...day] = dateText(new Date(Date.now() + days * DAY_MS)).split('-');
  return { birthday: [Number(year) - 30, ...day].join('-').replace('02-29', '02-28') };
}

/** What tells customers apart: who looks after them, members, birthdays, and those out of use. */
export function describeCustomers({ session }: Unit, staff: Rec<'hr_staff'>[]) {
  const customers = records('sc_user_cust', {}, session);
  for (const [index, { id }] of customers.entries()) {
    const isOneOfMany = index >= FIRST_OF_MANY;
    // Later spreads win over earlier fields: index 3 would get vipFlag 0 from 3 % 3, and its own
    // line sets it to 1. Index 50 has its birthday tomorrow, index 100 the day after, and index 59
    // is out of use.
    const fields = {
      vipFlag: Number(index % 3 !== 0),
      staffIds: index % 4 ? String(staff[index % staff.length].id) : '',
      ...(index % 9 === 4 && lunarBirth(1970 + (index % 30), 1 + (index % 12), 1 + (index % 28))),
      ...(isOneOfMany && index % 50 === 0 && birthdayIn(index / 50)),
      ...(isOneOfMany && index % 60 === 59 && { flag: 0 }),
      ...(index === 3 && { vipFlag: 1, vipId: 8003, cardNo: 'M2026000003' }),
      // The mall's own card can only be exchanged.
      ...(index === 4 && { vipId: 8004, omcFlag: 1, memberCode: 'MALL0004' }),
      // Only their numbers tell these two apart.
      ...([30, 31].includes(index) && { userName: '张敏', namePy: 'zm' }),
    };
    update('sc_user_cust', Number(id), fields, session);
  }
}

export function describeSuppliers({ session }: Unit) {
  // Two suppliers must exist already. The closed one is inserted only at the end, so it cannot be
  // picked here.
  const [first, second] = records('sc_org_supp', {}, session);
  update(
    'sc_org_supp',
    first.id,
    { code: 'GYS001', address: '杭州市江干区九堡东路 18 号' },
    session,
  );
  update('sc_org_supp', second.id, { code: 'GYS002', telephone: '0573-87260118' }, session);
  const closed = {
    name: '老街布行',
    nameShort: '老街布行',
    namePy: 'ljbh',
    telephone: '0571-8532116',
  };
  insert('sc_org_supp', { ...closed, traderKind: 1, flag: 0, remark: '已搬走' }, session);
}
