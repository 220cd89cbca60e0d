import { AccountsTypes } from '../../../src/bill/AccountsTypes';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { plainName } from '../../../src/core/texts/plainName';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, may, maySee } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { amount } from '../../core/records/amounts';
import { value } from '../../core/records/db';
import { countedBy, post, total } from '../../core/records/ledger';
import { isOwnSave, once } from '../../core/records/once';
import {
  annotate,
  belongsToShop,
  dateText,
  get,
  insert,
  listRecords,
  type Rec,
  records,
  update,
} from '../../core/records/record';
import { say } from '../../core/texts/say';

belongsToShop('account');

const KIND_NAMES: Record<number, string> = {
  12: '现金',
  13: '银行卡',
  14: '电子钱包',
  15: '扫码收款',
  16: '商城',
};

const CHANNEL_NAMES: Record<number, string> = {
  [AccountsTypes.CASH]: '现金',
  [AccountsTypes.ALIPAY]: '支付宝',
  [AccountsTypes.WECHAT]: '微信',
  [AccountsTypes.ONLINE_PAY]: '扫码收款',
  [AccountsTypes.ONLINE_PAY_MS]: '扫码收款',
  [AccountsTypes.MALL]: '商城',
  [AccountsTypes.CARD]: '银行卡',
};

const inOrder = (shopId: number, session: Session) =>
  records('account', { shopId }, session).sort((a, b) => a.showOrder - b.showOrder);

/** What accounts hold is told only to some, and of other shops only to those who look after them. */
const seesBalance = ({ shopId }: Pick<Rec, 'shopId'>, session: Session) =>
  maySee(Generals.shopAccountBalance, session) &&
  (shopId === session.shopId || may(Features.other.checkMultiShopBill, session));

/** Money is put on these by hand; the others fill themselves. */
const KINDS_BY_HAND = [12, 13, 14];
const isByHand = ({ acctType }: Fields<'acctType'>) => KINDS_BY_HAND.includes(Number(acctType));

/**
 * Whether more than its opening balance had come to an account or left it before today. What is entered of the days
 * before it was there says nothing.
 */
const hadMovedBefore = ({ id, createdDate }: Rec<'account'>) =>
  value(
    `SELECT EXISTS (SELECT 1 FROM flow INDEXED BY flow_of_account
     WHERE what = 'account' AND a = ? AND proDate >= ? AND proDate < ? AND bill <> a)`,
    id,
    createdDate.slice(0, 10),
    dateText(),
  ) === 1;

function balanceOf(account: Rec<'account'>) {
  const balMoney = total('account', account.id);
  return isByHand(account) && !hadMovedBefore(account)
    ? { balMoney, openingMoney: countedBy(account.id, 'account', account.id) }
    : { balMoney };
}

const withBalance = ({ hashKey: _key, ...account }: Rec<'account'>, session: Session) => ({
  ...account,
  ...(seesBalance(account, session) && balanceOf(account)),
  vxCaption: {
    acctType: say(KIND_NAMES[account.acctType]),
    chanId: say(CHANNEL_NAMES[account.chanId]),
  },
});

/** Accounts are changed in the shop that they belong to. */
function ownAccount(id: unknown, session: Session) {
  const account = get('account', id, session);
  if (account.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  return account;
}

/**
 * A shop has one default account, where the next sale's money stands: the one that was chosen, or else
 * the former one, or else the first in use.
 */
function settleDefault(
  shopId: number,
  { chosen, released }: { chosen?: number; released?: number },
  session: Session,
) {
  const accounts = inOrder(shopId, session);
  const usable = accounts.filter((account) => account.flag === 1 && isByHand(account));
  const standard =
    usable.find(({ id }) => id === chosen) ??
    usable.find(({ id, defaultFlag }) => defaultFlag === 1 && id !== released) ??
    usable.find(({ id }) => id !== released) ??
    usable[0];
  for (const { id, defaultFlag } of accounts) {
    const mark = id === standard?.id ? 1 : 0;
    if (Number(defaultFlag) !== mark) annotate('account', id, { defaultFlag: mark }, session);
  }
}

/** Nobody can tell two of one name apart, on a till least of all. */
function checkName(name: string, old: Rec<'account'> | undefined, session: Session) {
  if (old && plainName(old.name) === plainName(name)) return;
  const other = inOrder(session.shopId, session).find(
    (one) => one.id !== old?.id && plainName(one.name) === plainName(name),
  );
  if (other?.flag === 1) refuse(`已有资金账户“${other.name}”`);
  if (other) refuse(`已有资金账户“${other.name}”，可重新启用`);
}

const NUMBERS = ['acctType', 'chanId', 'printFlag', 'payCap'] as const;
const TEXTS = ['name', 'bankingName', 'acctNo', 'rem'] as const;

const openWith = (money: unknown, { id }: Rec<'account'>) =>
  post(id, dateText(), [{ what: 'account', a: id, num: amount(money) }]);

/** What it began with can be corrected on the first day on which its money moves; later only bills change it. */
function correctOpening(money: unknown, account: Rec<'account'>) {
  const { id } = account;
  if (money === undefined || amount(money) === countedBy(id, 'account', id)) return;
  if (!isByHand(account) || hadMovedBefore(account)) refuse('此账户已有收支，期初余额不能再修改');
  openWith(money, account);
}

/** The amount of a new account opens its ledger. */
const saveAccount: HandlerOf<'vx-fin-simple-acct-save', 'openingMoney'> = (
  { balMoney, openingMoney, defaultFlag, ...form },
  session,
) => {
  const old = Number(form.id) > 0 ? ownAccount(form.id, session) : undefined;
  const given = (names: readonly (keyof typeof form)[], read: (value: unknown) => unknown) =>
    names.filter((name) => form[name] !== undefined).map((name) => [name, read(form[name])]);
  const fields: Partial<Rec<'account'>> = Object.fromEntries([
    ...given(NUMBERS, amount),
    ...given(TEXTS, (text) => String(text ?? '').trim()),
  ]);
  if (!fields.name) refuse('请输入账户名称');
  checkName(fields.name, old, session);
  const open = (saved: Rec<'account'>) => {
    openWith(balMoney, saved);
    settleDefault(saved.shopId, Number(defaultFlag) === 1 ? { chosen: saved.id } : {}, session);
  };
  if (old) {
    // An account that fills itself stays what it is.
    const { acctType, chanId, ...rest } = fields;
    // Changed before anybody heard that it is there, it opens anew.
    const isUnheard = isOwnSave(form, old.id, session);
    const kind = isByHand(old) && isByHand(fields) ? { acctType, chanId } : {};
    const saved = update('account', old.id, { ...rest, ...kind }, session);
    if (isUnheard) open(saved);
    else correctOpening(openingMoney, saved);
    return { val: saved.id, id: saved.id, ver: saved.ver };
  }
  if (!isByHand(fields)) refuse('请选择账户类型');
  const { shopId } = session;
  const showOrder = (inOrder(shopId, session).at(-1)?.showOrder ?? 0) + 1;
  const first = { defaultFlag: 0, printFlag: 0, payCap: 0, onlineFlag: 0, showOrder };
  const own = { ...first, ...fields, shopId, hashKey: form.hashKey };
  const account = insert('account', own, session);
  open(account);
  return { val: account.id, id: account.id, ver: account.ver };
};

/** The accounts named take the places that they have together in their new order. */
const updateShowOrder: HandlerOf<'vx-fin-acct-updateShowOrder'> = ({ list: ids = [] }, session) => {
  const moved: Rec<'account'>[] = ids.map((id: unknown) => ownAccount(id, session));
  const places = moved
    .map(({ showOrder }: Rec<'account'>) => showOrder)
    .sort((a: number, b: number) => a - b);
  for (const [index, { id }] of moved.entries()) {
    annotate('account', id, { showOrder: places[index] }, session);
  }
  return { val: moved.length };
};

const updateDefault: HandlerOf<'vx-fin-acct-update-default'> = (
  { id: given, defaultFlag },
  session,
) => {
  const { id, shopId, flag: state, acctType } = ownAccount(given, session);
  const isChosen = Number(defaultFlag) === 1;
  if (isChosen && (state !== 1 || !isByHand({ acctType }))) refuse('此账户不能设为默认账户');
  settleDefault(shopId, isChosen ? { chosen: id } : { released: id }, session);
  return { val: id };
};

/** A stopped account takes nothing more and keeps its records. */
const setFlag =
  (state: number): Handler<Fields<'id'>> =>
  ({ id: given }, session) => {
    const { id, shopId, acctType } = ownAccount(given, session);
    const isLast = !inOrder(shopId, session).some(
      (other) => other.id !== id && other.flag === 1 && isByHand(other),
    );
    if (state !== 1 && !isByHand({ acctType })) refuse('此账户自动入账，不能停用');
    if (state !== 1 && isLast) refuse('至少保留一个在用的账户');
    update('account', id, { flag: state }, session);
    settleDefault(shopId, {}, session);
    return { val: id };
  };

const HOLDS_MONEY = `EXISTS (SELECT 1 FROM total
  WHERE what = 'account' AND a = rec.id AND b = 0 AND c = 0 AND d = 0 AND num <> 0)`;

/** Of those in use, a stopped one is left out only when nothing lies on it any more. */
const listAccounts: HandlerOf<'vx-fin-acct-list-by-tenantReal'> = ({ flag, ...form }, session) => {
  const isInUse = Number(flag) === 1;
  return listRecords('account', isInUse ? form : { ...form, flag }, session, {
    orderBy: 'showOrder',
    ignore: ['traderCap'],
    conditions: () => (isInUse ? [[`(flag = 1 OR ${HOLDS_MONEY})`]] : []),
    each: withBalance,
  });
};

export default {
  'vx-fin-acct-list-by-tenantReal': listAccounts,
  'vx-fin-simple-acct-save': allow(Features.accounts.edit, once(saveAccount)),
  'vx-fin-acct-enable': allow(Features.accounts.edit, setFlag(1)),
  'vx-fin-acct-disable': allow(Features.accounts.edit, setFlag(0)),
  'vx-fin-acct-update-default': allow(Features.accounts.edit, updateDefault),
  'vx-fin-acct-updateShowOrder': allow(Features.accounts.edit, updateShowOrder),
} satisfies Handlers;
