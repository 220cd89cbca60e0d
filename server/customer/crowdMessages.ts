import { smsCount } from '../../src/customer/operations/smsCount';
import { daily } from '../core/background/daily';
import { tillsTurn } from '../core/background/longWork';
import { needService, reaches } from '../core/outside';
import { keeperOf } from '../core/people/knownTo';
import { plainNumber } from '../core/people/phoneNumbers';
import { refuse, type Session } from '../core/people/session';
import { changeSmsBalance, smsBalance } from '../core/people/smsBalance';
import { toCustomers } from '../core/places/toCustomers';
import { rows } from '../core/records/db';
import {
  annotate,
  belongsToShop,
  dateText,
  get,
  insert,
  type Rec,
  records,
  update,
} from '../core/records/record';
import { say } from '../core/texts/say';
import { COUPON_STATE } from '../marketing/promotions';
import { birthdaysBetween } from '../points/birthdays';
import { SOON_DAYS, shifted } from './crowds';

belongsToShop('smsConfig');

/** What a shop has settled about its text messages. */
export interface SmsConfig {
  sign?: string;
  /** Whoever has a birthday is greeted on the day. */
  greetsBirthdays?: boolean;
  greeting?: string;
  /** Whoever has a coupon that ends soon is told. */
  remindsOfCoupons?: boolean;
}

const savedConfig = (session: Session) =>
  records('smsConfig', { shopId: session.shopId }, session)[0];

export const smsConfig = (session: Session) => (savedConfig(session) ?? {}) as SmsConfig;

export function saveSmsConfig(config: SmsConfig, session: Session) {
  const known = savedConfig(session);
  if (known) update('smsConfig', known.id, { ...config }, session);
  else insert('smsConfig', { ...config }, session);
}

/** Messages of this kind come with coupons. */
export const COUPON_TEMPLATES = 110;

export const smsTemplates = (session: Session, catId: unknown = COUPON_TEMPLATES) =>
  records('smsTemplate', { catId, flag: 1 }, session).reverse();

/** Sends the same text to many, and notes it. */
export function sendSms(
  { custIds, content, planDate }: { custIds: number[]; content: string; planDate?: string },
  reason: string,
  session: Session,
) {
  needService('sms', session);
  const { sign } = smsConfig(session);
  if (!sign) refuse('请先设置短信签名');
  if (!custIds.length) return;
  const num = custIds.length * smsCount(content, sign);
  if (num > smsBalance(session)) refuse(`短信余额不足，本次需要${num}条`);
  changeSmsBalance(-num, reason, session);
  insert('smsSent', { custIds, content: `【${sign}】${content}`, num, planDate }, session);
}

export const templateText = (id: unknown, session: Session): string =>
  get('smsTemplate', id, session).content;

export const STANDARD_GREETING = '祝您生日快乐！到店即享生日礼遇，期待您的光临。';
const REMINDER = '您有优惠券即将到期，欢迎到店使用。';

/** Adds those of these customers whom a message reaches, each by his number. */
function addReceivers(receivers: Map<string, number>, custIds: number[], session: Session) {
  // There may be many, and the tills wait meanwhile: nothing else of them is read.
  const customers = rows<{ id: number; mobile: unknown }>(
    `SELECT id, json_extract(data, '$.mobile') mobile FROM rec
     WHERE id IN (SELECT value FROM json_each(?)) AND kind = 'sc_user_cust' AND unitId = ? AND flag = 1
     ORDER BY id`,
    JSON.stringify(custIds),
    session.unitId,
  );
  for (const customer of customers) {
    const number = plainNumber(customer.mobile);
    if (number && !receivers.has(number)) receivers.set(number, customer.id);
  }
}

/** Of these customers, those whom a message reaches: who share a number get one together. */
export function eachNumberOnce(custIds: number[], session: Session) {
  const receivers = new Map<string, number>();
  addReceivers(receivers, custIds, session);
  return [...receivers.values()];
}

const READ_AT_ONCE = 2000;

/** The same of 100,000 customers, while the tills go on. */
export async function eachNumberInTurn(custIds: number[], session: Session) {
  const receivers = new Map<string, number>();
  const inOrder = [...custIds].sort((one, other) => one - other);
  for (let from = 0; from < inOrder.length; from += READ_AT_ONCE) {
    await tillsTurn();
    addReceivers(receivers, inOrder.slice(from, from + READ_AT_ONCE), session);
  }
  await tillsTurn();
  return [...receivers.values()];
}

/** Of these, the customers of the shop who can get a message. */
const ownCustomers = (ids: number[], session: Session) =>
  records('sc_user_cust', { idIn: ids, flag: 1 }, session)
    .filter((customer) => keeperOf(customer) === session.shopId && plainNumber(customer.mobile))
    .map(({ id }) => id);

/**
 * Sends a notice to as many as there are messages left for, and tells who is still to hear it. Nobody is there who
 * could do something about it.
 */
export function sendNotice(custIds: number[], content: string, reason: string, session: Session) {
  const { sign } = smsConfig(session);
  if (!sign || !reaches('sms', session)) return custIds;
  const receivers = eachNumberOnce(custIds, session);
  const covered = Math.floor(smsBalance(session) / smsCount(content, sign));
  sendSms({ custIds: receivers.slice(0, covered), content }, reason, session);
  return receivers.slice(covered);
}

/** Each coupon is mentioned once. */
function remindOfCoupons(day: string, session: Session) {
  const ending = { expiresDateGte: day, expiresDateLte: shifted(day, SOON_DAYS) };
  const coupons = records('custCoupon', { flag: COUPON_STATE.usable, ...ending }, session).filter(
    ({ remindedDate }) => !remindedDate,
  );
  const people = ownCustomers(
    coupons.map(({ custId }) => custId),
    session,
  );
  const text = toCustomers(session, () => say(REMINDER));
  const untold = sendNotice(people, text, '优惠券到期提醒', session);
  for (const { id, custId } of coupons) {
    if (people.includes(custId) && !untold.includes(custId))
      annotate('custCoupon', id, { remindedDate: day }, session);
  }
}

daily({
  name: 'customerNotices',
  hour: 9,
  isForCustomers: true,
  work(unit, day) {
    // Nobody is greeted for a birthday that is over.
    if (day !== dateText()) return;
    for (const config of records('smsConfig', {}, unit) as (Rec<'smsConfig'> & SmsConfig)[]) {
      const session = { ...unit, shopId: config.shopId };
      if (config.greetsBirthdays) {
        const people = birthdaysBetween(day, day, session, day).map(({ id }) => id);
        const text = config.greeting || toCustomers(session, () => say(STANDARD_GREETING));
        sendNotice(ownCustomers(people, session), text, '生日祝福', session);
      }
      if (config.remindsOfCoupons) remindOfCoupons(day, session);
    }
  },
});
