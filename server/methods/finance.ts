/*
 * Keeps the money accounts of the shops: their list, fields, order, default and whether they are
 * in use. The balance isn't taken from the record: `withBalance` reads it from the ledger, where
 * `saveAccount` posts the opening amount under the account's id. Whatever changes an account asks
 * for `accounts.edit`.
 */
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { Features } from '../../src/core/Features';
import { post, total } from '../ledger';
import { once } from '../once';
import {
  belongsToShop,
  dateText,
  flag,
  get,
  list,
  type Rec,
  records,
  saveRecord,
  update,
} from '../record';
import { allow, need } from '../rights';
import type { Form, Handler, Session } from '../session';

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
  [AccountsTypes.ONLINEY_PAY]: '扫码收款',
  [AccountsTypes.ONLINEY_PAY_MS]: '扫码收款',
  [AccountsTypes.MALL]: '商城',
  [AccountsTypes.CARD]: '银行卡',
};

/**
 * The sorting matters to `saveAccount`, which takes the last account as the one with the highest
 * place.
 */
const inOrder = (shopId: number, session: Session) =>
  records('account', { shopId }, session).sort((a, b) => a.showOrder - b.showOrder);

/**
 * Codes that the two name tables don't know get no caption.
 */
const withBalance = (account: Rec) => ({
  ...account,
  balMoney: total('account', account.id),
  vxCaption: { acctType: KIND_NAMES[account.acctType], chanId: CHANNEL_NAMES[account.chanId] },
});

/**
 * These fields are stored as numbers even if they arrive as text. `updateDefault` compares
 * `defaultFlag` strictly, and a stored '1' would never equal 1.
 */
const NUMBERS = [
  ...['id', 'shopId', 'acctType', 'chanId', 'flag', 'defaultFlag', 'printFlag'],
  ...['payCap', 'onlineFlag', 'showOrder'],
];

/** The amount of a new account opens its ledger; later only bills change it. */
const saveAccount: Handler = ({ balMoney, ...form }, session) => {
  need(Features.accounts.edit, session);
  const fields: Form = Object.fromEntries(
    Object.entries(form).map(([name, given]) => [
      name,
      NUMBERS.includes(name) ? Number(given) : given,
    ]),
  );
  // A missing id becomes NaN, for which `<= 0` would be false as well; written this way, missing,
  // 0 and negative ids all mean a new account.
  const isNew = !(Number(fields.id) > 0);
  const shopId = Number(fields.shopId) || session.shopId;
  // If the last place is 3, the new account gets 4; the first account of a shop gets 1.
  const showOrder = (inOrder(shopId, session).at(-1)?.showOrder ?? 0) + 1;
  const first = { shopId, showOrder, defaultFlag: 0, printFlag: 0, payCap: 0, onlineFlag: 0 };
  const { id, ver } = saveRecord('account', isNew ? { ...first, ...fields } : fields, session);
  // An opening amount that is missing or no number is posted as 0. On a change, `balMoney` was
  // taken out of the form and is ignored.
  if (isNew) post(id, dateText(), [{ what: 'account', a: id, num: Number(balMoney) || 0 }]);
  return { val: id, id, ver };
};

/** The accounts named take the places that they have together in their new order. */
const updateShowOrder: Handler = ({ list: ids = [] }, session) => {
  need(Features.accounts.edit, session);
  const moved = ids.map((id: unknown) => get('account', id, session));
  // With A, B and C at 2, 5 and 7, the new order C, A shares out the places 2 and 7: C gets 2, A
  // gets 7, and B, which wasn't named, stays at 5. The places are gathered before the first
  // update.
  const places = moved.map(({ showOrder }: Rec) => showOrder).sort((a: number, b: number) => a - b);
  for (const [index, { id }] of moved.entries()) {
    update('account', id, { showOrder: places[index] }, session);
  }
  return { val: moved.length };
};

/** A shop has one default account at most. */
const updateDefault: Handler = ({ id, defaultFlag }, session) => {
  need(Features.accounts.edit, session);
  const chosen = get('account', id, session);
  const isDefault = Number(defaultFlag) === 1;
  for (const account of records('account', { shopId: chosen.shopId }, session)) {
    const mark = isDefault && account.id === chosen.id ? 1 : 0;
    // Setting a default touches all accounts of the shop, to clear the former one. Taking it away
    // touches only the chosen account, so another default survives. Accounts that already have the
    // right mark aren't written.
    const isTouched = isDefault || account.id === chosen.id;
    if (isTouched && account.defaultFlag !== mark) {
      update('account', account.id, { defaultFlag: mark }, session);
    }
  }
  return { val: chosen.id };
};

const setFlag =
  (state: number): Handler =>
  (form, session) => {
    need(Features.accounts.edit, session);
    return flag('account', state)(form, session);
  };

export default {
  'vx-fin-acct-list-by-tenantReal': list('account', {
    orderBy: 'showOrder',
    ignore: ['traderCap'],
    each: withBalance,
  }),
  'vx-fin-simple-acct-save': allow(Features.accounts.edit, once(saveAccount)),
  'vx-fin-acct-enable': allow(Features.accounts.edit, setFlag(1)),
  'vx-fin-acct-disable': allow(Features.accounts.edit, setFlag(0)),
  'vx-fin-acct-update-default': allow(Features.accounts.edit, updateDefault),
  'vx-fin-acct-updateShowOrder': allow(Features.accounts.edit, updateShowOrder),
} satisfies Record<string, Handler>;
