import { randomUUID } from 'node:crypto';
import { Features } from '../../../src/core/rights/Features';
import { savePdf } from '../../core/documents/files';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { needService, reaches } from '../../core/outside';
import { shopParam } from '../../core/params';
import { pageToken, sessionOfPage } from '../../core/people/pageTokens';
import { allow, everybody } from '../../core/people/rights';
import { refuse } from '../../core/people/session';
import { changeSmsBalance, smsAccountOf, smsBalance } from '../../core/people/smsBalance';
import { once } from '../../core/records/once';
import { annotate, dateText, insert, records, update } from '../../core/records/record';
import { say } from '../../core/texts/say';

/** The text messages of the unit whose shop asks. */
function smsAccount({ mktToken }: Fields<'mktToken'>) {
  const session = sessionOfPage(String(mktToken ?? '')) ?? refuse('应用市场未开通');
  return { account: smsAccountOf(session), session };
}

const RemindFlag = { nothing: 0, gift: 1, reminder: 2 };

/** Customers hear by message what they bought: a shop is offered some, or told that they run out. */
const remindOfSms: HandlerOf<'vx-amkt-shopSms-billRemind'> = (form) => {
  const { account, session } = smsAccount(form);
  const { gift = 0, balance = 0, remindedDate } = account ?? {};
  const isOn = shopParam('rofa_vip_send_sales_bill_msg', session) === '1';
  const nothing = { remindFlag: RemindFlag.nothing, whenId: '', smsBalance: balance };
  if (!reaches('sms', session)) return nothing;
  // Sales follow each other, and one reminder a day is enough.
  const isLow = account && isOn && balance < 10 && remindedDate !== dateText();
  if (isLow && !gift) annotate('smsAccount', account.id, { remindedDate: dateText() }, session);
  const remindFlag = isLow ? RemindFlag.reminder : RemindFlag.nothing;
  return {
    remindFlag: gift ? RemindFlag.gift : remindFlag,
    whenId: say('消费'),
    smsBalance: balance,
  };
};

const receiveGift: HandlerOf<'vx-amkt-acct-receiveSmsShop'> = (form) => {
  const { account, session } = smsAccount(form);
  needService('sms', session);
  if (!account?.gift) refuse('没有可领取的短信');
  update('smsAccount', account.id, { gift: 0 }, session);
  return { val: changeSmsBalance(account.gift, '赠送', session) };
};

const PACKAGES: Record<number, { money: number; count: number }> = {
  931: { money: 50, count: 500 },
  936: { money: 100, count: 1000 },
  941: { money: 200, count: 2000 },
  946: { money: 500, count: 5000 },
};

/** The messages come when the page behind the address is paid. */
const orderSms: HandlerOf<'vx-mdm-branch-rechargeSmsBycrm'> = ({ productId }, session) => {
  needService('sms', session);
  const bought = PACKAGES[Number(productId)] ?? refuse('没有此短信套餐');
  const { token } = insert('smsOrder', { token: randomUUID(), productId, ...bought }, session);
  return { val: `${session.origin}/web/smsPay?token=${token}` };
};

const printSmsChanges: HandlerOf<'vx-mdm-getSmsBalnaceChangeLogPdf'> = (_form, session) => {
  const rows = records('smsChange', {}, session)
    .reverse()
    .map(({ createdDate, reason, num, balance }) => ({
      createdDate,
      reason: say(reason),
      num,
      balance,
    }));
  const columns = [
    { field: 'createdDate', title: '时间' },
    { field: 'reason', title: '说明' },
    { field: 'num', title: '条数' },
    { field: 'balance', title: '余额' },
  ];
  return { val: savePdf({ title: '短信余额变动记录', columns, rows }, session) };
};

export default {
  // The app market knows a person by such a token, not by a session.
  'vx-amkt-getToken': (_form, session) => ({ val: session.userId ? pageToken(session) : '' }),
  'vx-amkt-shopSms-billRemind': allow(everybody, remindOfSms),
  'vx-amkt-acct-receiveSmsShop': allow(everybody, receiveGift),
  'vx-mdm-getUnitSmsBalance': (_form, session) => ({ val: smsBalance(session) }),
  'vx-mdm-branch-rechargeSmsBycrm': allow(Features.funcSetting.setting, once(orderSms)),
  'vx-mdm-getSmsBalnaceChangeLogPdf': allow(Features.funcSetting.setting, printSmsChanges),
} satisfies Handlers;
