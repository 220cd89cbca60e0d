/*
 * Serves customers and suppliers through one set of handlers that take the record kind as a
 * parameter, so both sorts are listed, checked and saved by the same steps. Records come from the
 * record helpers, while balances and points are read from running totals and joined to each party
 * only when answering. The uniqueness lookup is shared by saving, by the check made while typing
 * and by the change of a mobile number. Around this stand the figures a bill needs about its
 * trader: balance, discount, coupons, promotions, days since the last sale and styles bought
 * before.
 */
import { Features } from '../../src/core/Features';
import { DictType } from '../../src/db/DictType';
import type { BillKind } from '../billKinds';
import { hidesMoney } from '../billList';
import { balancesOf, keepsDebtApart } from '../billMoney';
import { row, rows, value } from '../db';
import { total } from '../ledger';
import { once } from '../once';
import { shopParam } from '../params';
import { initials } from '../pinyin';
import { isCouponValid, runningActs } from '../promotions';
import {
  dateText,
  flag,
  get,
  idsOf,
  type ListOptions,
  listRecords,
  type Rec,
  records,
  roundMoney,
  saveRecord,
  update,
} from '../record';
import { addOrEdit, allow } from '../rights';
import { type Form, type Handler, refuse, type Session } from '../session';

const { customer, provider } = Features;

type PartyKind = 'sc_user_cust' | 'sc_org_supp';

/** Money that customers paid on orders which still wait for their goods. */
function orderRestMoney(custId: number, editedBill: number) {
  // Counts orders with flag 1 whose doneFlag is missing or below 2. The bill being edited is
  // excluded by its id, so its own money doesn't show up as waiting while it is changed. The sum
  // over no rows is null, hence the fallback to 0.
  return roundMoney(
    value(
      `SELECT sum(json_extract(data, '$.payMoney')) FROM rec WHERE kind = 'order' AND flag = 1
       AND json_extract(data, '$.compId') = ? AND ifnull(json_extract(data, '$.doneFlag'), 0) < 2
       AND id <> ?`,
      custId,
      editedBill,
    ) ?? 0,
  );
}

/**
 * An editedBill of 0 means that no bill is being edited; otherwise its id goes on to the validity
 * check, which then judges the coupons with regard to that bill.
 */
export const ownCoupons = (custId: number, session: Session, editedBill = 0) =>
  records('custCoupon', { custId }, session).filter((own) =>
    isCouponValid(own, dateText(), editedBill),
  );

const discountOf = (customer: Rec, session: Session) => {
  // The customer's own discount wins over that of the rank. A missing or zero one falls through to
  // the rank's dictionary entry, whose props are JSON text; without an entry or a discount in it
  // the result is 1, the full price.
  if (customer.discount) return customer.discount;
  const rank = records(
    'sc_dict',
    { typeId: DictType.vipRank, codeValue: customer.rank },
    session,
  )[0];
  return JSON.parse(rank?.props || '{}').discount ?? 1;
};

const balanceAndScore: Handler = ({ traderKind, traderId, finIoId }, session) => {
  const editedBill = Number(finIoId) || 0;
  const id = Number(traderId);
  // Kind 1 is a supplier, who has just one balance, given under both names. Whatever else comes in
  // is treated as a customer.
  if (Number(traderKind) === 1) {
    const balance = total('balance', get('sc_org_supp', id, session).id);
    return { balance, realBalance: balance };
  }
  const customer = get('sc_user_cust', id, session);
  const balances = balancesOf(id, session, editedBill);
  return {
    ...balances,
    realBalance: balances.balance,
    orderRestMoney: orderRestMoney(id, editedBill),
    vipId: customer.vipId ?? 0,
    vipFlag: customer.vipId ? 1 : 0,
    discount: discountOf(customer, session),
    haveAct: runningActs(dateText(), session).length > 0,
    haveCoup: ownCoupons(id, session, editedBill).length > 0,
  };
};

/**
 * The two kinds have separate shop parameters for this, and the answer becomes the ofShop option
 * of the list.
 */
const isApart = (kind: PartyKind, session: Session) => {
  const code = kind === 'sc_user_cust' ? 'client_search_diffby_shop' : 'supp_search_diffby_shop';
  return shopParam(code, session) === '1';
};

function partyRow(kind: PartyKind, party: Rec, session: Session): Rec {
  const own =
    kind === 'sc_user_cust'
      ? balancesOf(party.id, session)
      : { balance: total('balance', party.id) };
  return { ...party, ...own };
}

/** The sums of the customers or suppliers of a list: credit, debts and points. */
function sumsOf(ids: number[], isCustomer: boolean, session: Session) {
  // The inner query nets each party first, and only then are positive and negative results summed
  // apart: parties with 50 and -20 give a balance of 50 and arrears of 20, not a single 30. For
  // customers whose debts aren't kept apart, 'stored' is netted with 'balance'; in the other cases
  // 'balance' is simply named twice and counts once.
  const balances = row<Form>(
    `SELECT sum(max(num, 0)) credit, sum(min(num, 0)) debt FROM (
       SELECT sum(num) num FROM total WHERE what IN ('balance', ?)
       AND a IN (SELECT value FROM json_each(?)) GROUP BY a)`,
    isCustomer && !keepsDebtApart(session) ? 'stored' : 'balance',
    JSON.stringify(ids),
  );
  const score = value(
    "SELECT sum(num) FROM total WHERE what = 'score' AND a IN (SELECT value FROM json_each(?))",
    JSON.stringify(ids),
  );
  return {
    balance: roundMoney(balances?.credit ?? 0),
    arrears: roundMoney(Math.abs(balances?.debt ?? 0)),
    score: score ?? 0,
    count: ids.length,
  };
}

const parties =
  (kind: PartyKind, options: ListOptions = {}): Handler =>
  (form, session) => {
    // A shopId in the form comes later in the spread and so replaces the session's.
    const asked = { shopId: session.shopId, ...form };
    const all: ListOptions = {
      orderBy: 'updatedDate desc',
      ignore: ['forceNewest', 'includeBalance', 'searchList', 'fillData'],
      ofShop: isApart(kind, session),
      each: (party) => partyRow(kind, party, session),
      ...options,
    };
    // The ids are asked with the same form and options as the rows, so both must keep sharing them
    // or the sums would describe another list. With searchList 0 the caller wants the sums alone,
    // and the rows aren't read.
    const ids = idsOf(kind, asked, session, all);
    const sum = sumsOf(ids, kind === 'sc_user_cust', session);
    if (String(form.searchList) === '0') return { rows: [], sum };
    return { ...listRecords(kind, asked, session, all), sum };
  };

/**
 * Both kinds store name and phone under different fields. The Record type makes the compiler
 * demand an entry when a kind is added.
 */
const FIELDS: Record<PartyKind, { name: string; phone: string }> = {
  sc_user_cust: { name: 'userName', phone: 'mobile' },
  sc_org_supp: { name: 'name', phone: 'telephone' },
};

/** Another party of the unit with the same value in a field. */
function sameIn(kind: PartyKind, field: string, given: unknown, ownId: unknown, session: Session) {
  const text = String(given ?? '').trim();
  // An empty value matches nobody, so that several parties may go without a phone. The party's own
  // record doesn't count as a clash, which lets it be saved again unchanged.
  if (!text) return;
  return records(kind, { [field]: text }, session).find(({ id }) => id !== Number(ownId));
}

const saveParty =
  (kind: PartyKind): Handler =>
  (form, session) => {
    const { name, phone } = FIELDS[kind];
    // A missing, non-numeric, zero or negative id all mean a new party, for NaN > 0 is false as
    // well.
    const isNew = !(Number(form.id) > 0);
    if (isNew && !String(form[name] ?? '').trim()) refuse('请输入名称');
    if (sameIn(kind, phone, form[phone], form.id, session)) refuse('手机号已存在');
    const allowsSameName = shopParam('name_allow_repeat', session) === '1';
    if (!allowsSameName && sameIn(kind, name, form[name], form.id, session)) refuse('名称已存在');
    const standard = {
      namePy: '',
      rem: '',
      typeId: 1,
      traderKind: kind === 'sc_user_cust' ? 2 : 1,
    };
    // Order matters in this spread: defaults apply to new parties only and give way to the form,
    // while the initials come last and replace any namePy sent along. Without a name in the form,
    // namePy isn't recomputed.
    const saved = saveRecord(
      kind,
      {
        ...(isNew && standard),
        ...form,
        ...(form[name] && { namePy: initials(form[name]) }),
      },
      session,
    );
    return { val: saved.id, id: saved.id, ver: saved.ver };
  };

const checkUnique =
  (kind: PartyKind): Handler =>
  ({ checkToken, checkType, field, id }, session) => {
    const { name, phone } = FIELDS[kind];
    const asked = String(field ?? checkType ?? '');
    // Callers send either a field or a check type. Anything containing "name" in whatever case,
    // such as userName, checks the name; all else, even nothing, checks the phone.
    const isName = asked === name || /name/i.test(asked);
    const other = sameIn(kind, isName ? name : phone, checkToken, id, session);
    return other
      ? { flag: 1, msg: isName ? '名称已存在' : '手机号已存在', allowJoin: 0, custId: other.id }
      : { flag: 0 };
  };

const lastDays: Handler = ({ compId }, session) => {
  const last = value<string>(
    "SELECT max(proDate) FROM line WHERE kind = 'sale' AND flag = 1 AND num > 0 AND compId = ? AND unitId = ?",
    Number(compId) || 0,
    session.unitId,
  );
  // Without an earlier sale the answer has no days at all, which differs from 0 for a sale made
  // today. Lines with a num of 0 or less don't count as a sale. Three days apart are 259,200,000
  // ms, which gives 3.
  if (!last) return {};
  return { days: Math.round((Date.parse(dateText()) - Date.parse(last)) / 86_400_000) };
};

/** How much a party bought or delivered of styles. */
export const boughtStyles =
  (kind: BillKind): Handler =>
  ({ compId, tenantSpuIds, shopId }, session) => ({
    rows: rows(
      `SELECT tenantSpuId, sum(num) num${hidesMoney(kind, session) ? '' : ', max(realPrice) price'}
       FROM line
       WHERE kind = ? AND flag = 1 AND unitId = ? AND compId = ? AND (? = 0 OR shopId = ?)
       AND tenantSpuId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId`,
      kind,
      session.unitId,
      Number(compId) || 0,
      Number(shopId) || 0,
      Number(shopId) || 0,
      JSON.stringify(
        String(tenantSpuIds ?? '')
          .split(',')
          .map(Number),
      ),
    ),
  });

export default {
  'vx-acct-get-balanceAndScore': balanceAndScore,
  'vx-mdm-fetchLastSaleDays': lastDays,

  'vx-mdm-user-cust-list': parties('sc_user_cust'),
  'vx-mdm-saveCustomer': allow(
    addOrEdit(customer.add, customer.query),
    once(saveParty('sc_user_cust')),
  ),
  'vx-mdm-userCust-checkUq': checkUnique('sc_user_cust'),
  'vx-mdm-user-cust-enable': allow(customer.add, flag('sc_user_cust', 1)),
  'vx-mdm-user-cust-disable': allow(customer.add, flag('sc_user_cust', 0)),
  'vx-mdm-updateCustomerAvatar': allow(customer.query, ({ id, avatar }, session) =>
    update('sc_user_cust', Number(id), { avatar }, session),
  ),
  'vx-config-updateMobile': allow(customer.query, ({ custId, mobile }, session) => {
    // This path doesn't go through saveParty, so it has to repeat the phone check itself before
    // updating.
    if (sameIn('sc_user_cust', 'mobile', mobile, custId, session)) refuse('手机号已存在');
    return { val: update('sc_user_cust', Number(custId), { mobile }, session).id };
  }),
  'vx-mdm-custValidCouponNum': ({ id, compId }, session) => ({
    val: ownCoupons(Number(id ?? compId), session).length,
  }),

  'vx-mdm-fetchSupplierList': parties('sc_org_supp'),
  'vx-mdm-fetchSupplierListV2': parties('sc_org_supp'),
  'vx-mdm-saveSupplier': allow(
    addOrEdit(provider.add, provider.update),
    once(saveParty('sc_org_supp')),
  ),
  'vx-mdm-suppUniquenessCheck': checkUnique('sc_org_supp'),
  'vx-mdm-org-enable': allow(provider.update, flag('sc_org_supp', 1)),
  'vx-mdm-org-disable': allow(provider.update, flag('sc_org_supp', 0)),

  'vx-mdm-syncCustToCurrShop': allow(customer.query, ({ id }, session) => ({
    val: update('sc_user_cust', Number(id), { shopId: session.shopId }, session).id,
  })),
  'vx-mdm-syncSuppToCurrShop': allow(provider.query, ({ suppId, shopId }, session) => ({
    val: update(
      'sc_org_supp',
      Number(suppId),
      { shopId: Number(shopId) || session.shopId },
      session,
    ).id,
  })),

  // Card visitors come from the member card's web page, which this server doesn't have.
  'vx-mdm-loadVisitorList': () => ({ rows: [], total: 0 }),
} satisfies Record<string, Handler>;
