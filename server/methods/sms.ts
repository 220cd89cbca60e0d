/*
 * Hands a shop its market token and answers questions about its text messages. The token is made
 * on first request and reused afterwards. The message handlers don't use the caller's session:
 * smsAccount finds the token's record and builds a session from its unit, shop and creator, under
 * which the account is then read and changed.
 */
import { randomUUID } from 'node:crypto';
import { row } from '../db';
import { belongsToShop, insert, type Rec, records, update } from '../record';
import { allow, everybody } from '../rights';
import { type Form, type Handler, refuse, type Session } from '../session';

belongsToShop('marketToken', 'smsAccount');

/** The app market knows a shop by such a token, not by a session. */
const marketToken: Handler = (_form, session) => {
  if (!session.shopId) return { val: '' };
  const { shopId } = session;
  const [known] = records('marketToken', { shopId }, session);
  return { val: (known ?? insert('marketToken', { token: randomUUID() }, session)).token };
};

/** The text messages of the shop that asks. */
function smsAccount({ mktToken }: Form): { account?: Rec; session: Session } {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'marketToken' AND json_extract(data, '$.token') = ?",
    String(mktToken ?? ''),
  );
  if (!found) refuse('应用市场未开通');
  const { unitId, shopId, createdBy } = JSON.parse(found.data) as Rec;
  // The token speaks for one shop only and never carries the rights of a boss.
  const session = { id: '', unitId, shopId, userId: createdBy, isBoss: false, origin: '' };
  return { account: records('smsAccount', { shopId }, session)[0], session };
}

const RemindFlag = { nothing: 0, gift: 1, reminder: 2 };

/** Customers hear by message what they bought: a shop is offered some, or told that they run out. */
const remindOfSms: Handler = (form) => {
  const { gift = 0, balance = 0, isOn = false } = (smsAccount(form).account ?? {}) as Form;
  const isLow = isOn && balance < 10;
  const remindFlag = isLow ? RemindFlag.reminder : RemindFlag.nothing;
  // A waiting gift goes before the reminder. With messages switched on and no gift, a balance of 9
  // gives 2 and a balance of 10 gives 0; with a gift both give 1.
  return { remindFlag: gift ? RemindFlag.gift : remindFlag, whenId: '消费', smsBalance: balance };
};

const receiveGift: Handler = (form) => {
  const { account, session } = smsAccount(form);
  if (!account?.gift) refuse('没有可领取的短信');
  const balance = account.balance + account.gift;
  // Balance and gift change in one update, so a second call finds no gift and is refused.
  update('smsAccount', account.id, { balance, gift: 0 }, session);
  return { val: balance };
};

export default {
  'vx-amkt-getToken': allow(everybody, marketToken),
  'vx-amkt-shopSms-billRemind': remindOfSms,
  'vx-amkt-acct-receiveSmsShop': allow(everybody, receiveGift),
} satisfies Record<string, Handler>;
