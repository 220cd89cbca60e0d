/*
 * Saves, voids, lists and sums the income and expense bills of a shop. A save rebuilds the form
 * from checked values and hands it to the general bill code under the kind 'income' or 'expense'.
 * The lists go the other way: the form becomes a JSON list of bill ids, the ids become light heads
 * for sorting, counting and summing, and whole bills are read for the shown page alone. The sums
 * by category skip the heads and let the database group the same ids. Nothing is kept between
 * calls; the cache of category names lasts as long as the function that holds it.
 */
import { PayTypes } from '../../../src/bill/PayTypes';
import { Features } from '../../../src/core/rights/Features';
import { DictType } from '../../../src/db/DictType';
import { OWN_TRANSFER } from '../../../src/finance/inExp/InExpType';
import { cancel, saveBill } from '../../bill/bill';
import { seenBill } from '../../bill/billList';
import { allowBill } from '../../bill/readBill';
import { fullBill } from '../../bill/saleBill';
import type { Bill } from '../../core/billKinds';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { notBeforeAllowed } from '../../core/people/limits';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { amount, CENT, sum } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { find, idsOf, pageOf, records, roundMoney } from '../../core/records/record';
import { say } from '../../core/texts/say';

const { inExp } = Features;

type CashKind = 'income' | 'expense';

/** By the number under which forms name them. */
const CASH_KINDS: Record<number, { kind: CashKind; dictType: number }> = {
  1: { kind: 'income', dictType: DictType.income },
  2: { kind: 'expense', dictType: DictType.expense },
};

/**
 * The way back from CASH_KINDS: whatever isn't 'income' counts as 2, so a third kind would need a
 * change here too.
 */
const typeOf = (kind: string) => (kind === 'income' ? 1 : 2);

/**
 * Sunday comes first because getDay() counts from 0 for Sunday.
 */
const WEEKDAYS = ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六'];

/** The online-pay and the mall account fill themselves. */
const ACCOUNT_KINDS = [12, 13, 14];

/**
 * Takes a key of CASH_KINDS and fails on another number, so callers settle the number first.
 */
const categoriesOf = (inExpType: number, session: Session) =>
  records('sc_dict', { typeId: CASH_KINDS[inExpType].dictType }, session);

/** Bills keep the code of their category, so that they follow when it is renamed. */
function categoryNames(session: Session) {
  // One map of names for each number, filled at the first question, so that a page of bills reads
  // each category list once at most.
  const known = new Map<number, Map<string, string>>();
  return (inExpType: number, catId: unknown) => {
    const names =
      known.get(inExpType) ??
      new Map(
        categoriesOf(inExpType, session).map(({ bizCode, codeName }) => [
          String(bizCode),
          codeName,
        ]),
      );
    known.set(inExpType, names);
    // Codes are compared as text, as bills and dictionary may hold them as number or string. A
    // code that is no longer in the dictionary gives an empty name instead of an error.
    return names.get(String(catId)) ?? '';
  };
}

/** Income and expenses are written once: who made a mistake voids the bill and writes it anew. */
const saveCash = (
  kind: CashKind,
): Handler<Fields<'main' | 'details' | 'payways' | 'accountId' | 'hashKey'>> => {
  const save = saveBill(kind);
  const inExpType = typeOf(kind);
  return ({ main, details = [], payways = [], accountId, hashKey }, session) => {
    if (!main) refuse('单据内容不完整');
    // A new bill has no id or 0; a missing one becomes NaN, which isn't above 0 and passes.
    if (Number(main.id) > 0) refuse('收支单不能修改，请作废后重新填写');
    // Exactly one detail is taken, because its category and money are moved to the head of the
    // bill, which has room for one of each.
    const [detail] = details;
    if (details.length !== 1) refuse('请选择收支类型');
    const money = amount(detail.money);
    // Written as a negation so that NaN is refused along with zero and negative amounts.
    if (!(money > 0)) refuse('金额必须大于0');
    const category = categoriesOf(inExpType, session).find(
      ({ bizCode }) => String(bizCode) === String(detail.catId),
    );
    // Covers both an unknown code, where category is undefined, and a category that is switched
    // off.
    if (category?.flag !== 1) refuse('收支类型不存在或已停用');
    // The account of the first pay way goes before the one named beside it. It must be in use,
    // belong to the shop of the session and be of one of the ACCOUNT_KINDS.
    const account = find('account', payways[0]?.accountId ?? accountId, session);
    const isUsable =
      account?.flag === 1 &&
      account.shopId === session.shopId &&
      ACCOUNT_KINDS.includes(Number(account.acctType));
    if (!account || !isUsable) refuse('请选择在用的资金账户');
    // A missing date turns into the text 'undefined' and fails the same pattern.
    if (!/^\d{4}-\d\d-\d\d/.test(String(main.proDate))) refuse('请选择日期');
    const paid = sum(payways.map((way: Fields<'money'>) => amount(way.money)));
    // The pay ways serve as a cross-check only and may be left out. With money 100 and ways of 60
    // and 30, the difference of 10 is above CENT and the bill is refused.
    if (payways.length && Math.abs(paid - money) > CENT) refuse('账户金额与收支金额不符');
    const typeId = PayTypes[account.chanId] ?? 1;
    // The checked values come after the spread, so they replace whatever the form's head says
    // about category, account or total.
    const head = { ...main, catId: category.bizCode, accountId: account.id, totalMoney: money };
    // The one pay way is built anew from the checked account and money; none of the form's own
    // ways is passed on.
    const form = {
      isPend: 0,
      main: head,
      ...(hashKey && { hashKey }),
      payways: [{ typeId, accountId: account.id, money, payFlag: 1, tallyType: 1 }],
    };
    return save(form, session);
  };
};

type CashForm = Fields<'inExpType' | 'proDateGte' | 'proDateLte' | 'catId' | 'accountId' | 'flag'>;

/** The bills of the shop that a form asks for; voided ones only where it says so. */
function billsAskedFor(form: CashForm, session: Session) {
  const { proDateLte, catId, accountId, flag } = form;
  const proDateGte = notBeforeAllowed(form.proDateGte, session);
  const asked = CASH_KINDS[Number(form.inExpType)];
  // A flag that is missing, 0 or not a number becomes 1. The shop is taken from the session, so a
  // form can't ask for another one.
  const conditions = {
    proDateGte,
    proDateLte,
    catId,
    accountId,
    flag: Number(flag) || 1,
    shopId: session.shopId,
  };
  // Without a known inExpType both kinds are searched, and the ids of income come before those of
  // expenses. Callers who need an order have to sort.
  const ids = (asked ? [asked] : Object.values(CASH_KINDS)).flatMap(({ kind }) =>
    idsOf(kind, conditions, session, { optional: ['catId', 'accountId'] }),
  );
  // As JSON text the whole list fits into one SQL parameter, however long it is; json_each takes
  // it apart again, and '[]' simply finds nothing.
  return JSON.stringify(ids);
}

type CategoryNames = ReturnType<typeof categoryNames>;

function cashRow({ id, kind, totalMoney, ...bill }: Bill, nameOf: CategoryNames) {
  const { billNo, proDate, createdDate, ownerId, accountId, catId, rem, flag } = bill;
  const inExpType = typeOf(kind);
  return {
    id,
    billId: id,
    inExpType,
    money: totalMoney,
    billNo,
    proDate,
    createdDate,
    ownerId,
    accountId,
    catId,
    rem,
    flag,
    vxCaption: { catId: nameOf(inExpType, catId) },
  };
}

/** These bills as rows, in their order. */
function cashRows(ids: number[], session: Session) {
  const nameOf = categoryNames(session);
  // An id doesn't tell its kind, so income is tried first and expense after it.
  const bills = ids.map((id) => find('income', id, session) ?? find('expense', id, session));
  return withCaptions(
    bills.map((bill) => cashRow(bill as Bill, nameOf)),
    session,
  );
}

interface Head {
  id: number;
  kind: CashKind;
  catId: string;
  proDate: string;
  money: number;
}

/**
 * Latest day first, and the higher id first within a day. Paging and the grouping by day both rely
 * on this order.
 */
const headsOf = (ids: string) =>
  rows<Head>(
    `SELECT id, kind, json_extract(data, '$.proDate') proDate,
     json_extract(data, '$.catId') catId, json_extract(data, '$.totalMoney') money FROM rec
     WHERE id IN (SELECT value FROM json_each(?)) ORDER BY proDate DESC, id DESC`,
    ids,
  );

/** What was earned and what was spent. */
function sumsOf(heads: Head[]) {
  // Transfers between own accounts are neither earned nor spent. Of incomes of 100 and 30, where
  // the 30 is such a transfer, inMoney is 100.
  const of = (wanted: CashKind) =>
    sum(
      heads
        .filter(({ kind, catId }) => kind === wanted && catId !== OWN_TRANSFER)
        .map(({ money }) => money),
    );
  return { inMoney: of('income'), outMoney: of('expense') };
}

/** A page holds so many bills; they come by day, and each day has the sums of all its bills. */
const billsByDay: HandlerOf<'vx-rofa-finInExpBill-findBillWithOneDet'> = (form, session) => {
  // All heads are needed, not just a page of them: a day with five bills of which two fit on the
  // page still shows the sums of all five, and comes again on the next page.
  const heads = headsOf(billsAskedFor(form, session));
  const shown = pageOf(heads, form);
  const found = cashRows(
    shown.map(({ id }) => id),
    session,
  );
  // A Set keeps the order of insertion, so the days stay sorted as the heads are. The weekday is
  // taken at noon local time, since a bare date would be read as UTC and could fall on the day
  // before. The numbering starts at 1 on every page.
  const days = [...new Set(shown.map(({ proDate }) => proDate))].map((proDate, index) => ({
    proDate,
    weekOfDate: say(WEEKDAYS[new Date(`${proDate}T12:00:00`).getDay()]),
    vxSeq: index + 1,
    ...sumsOf(heads.filter((head) => head.proDate === proDate)),
    oneDetDTOList: found.filter((bill) => bill.proDate === proDate),
  }));
  // The total counts bills, not days, because the paging goes by bills.
  return { rows: days, total: heads.length, sum: sumsOf(heads) };
};

const billsOfCategory: HandlerOf<'vx-rofa-finInExpDetail-list', keyof (CashForm & Paged)> = (
  form,
  session,
) => {
  const heads = headsOf(billsAskedFor(form, session));
  const shown = pageOf(heads, form);
  const ids = shown.map(({ id }) => id);
  // Summed over everything found, so the figure doesn't change from page to page.
  const money = sum(heads.map((head) => head.money));
  return { rows: cashRows(ids, session), total: heads.length, sum: { money } };
};

/** What each category earned or cost, the largest first, with its share in percent. */
const sumsByCategory: Handler<CashForm & Paged> = (form, session) => {
  // Shares make sense within one kind only, so an unknown number falls back to income here instead
  // of meaning both. The settled number also replaces the form's own in the search.
  const inExpType = CASH_KINDS[Number(form.inExpType)] ? Number(form.inExpType) : 1;
  // IS NOT keeps bills whose category is null, which a plain <> would drop. The catId at the end
  // of the order settles ties, so that pages don't overlap.
  const found = rows<{ catId: string; money: number }>(
    `SELECT json_extract(data, '$.catId') catId, sum(json_extract(data, '$.totalMoney')) money
     FROM rec WHERE id IN (SELECT value FROM json_each(?)) AND catId IS NOT ?
     GROUP BY catId ORDER BY money DESC, catId`,
    billsAskedFor({ ...form, inExpType }, session),
    OWN_TRANSFER,
  );
  const nameOf = categoryNames(session);
  // Taken before paging, so that the shares refer to all categories. With 50 out of 150, 0.3333
  // times 10,000 rounds to 3333 and gives 33.33 percent. If nothing was found there is no row to
  // divide for.
  const total = sum(found.map(({ money }) => money));
  const shown = pageOf(found, form);
  return {
    rows: shown.map(({ catId, money }) => ({
      catId,
      catName: nameOf(inExpType, catId),
      money: roundMoney(money),
      ratio: Math.round((money / total) * 10_000) / 100,
    })),
    total: found.length,
    sum: { money: total },
  };
};

const wholeBill: HandlerOf<'vx-rofa-finInExpBIll-getBillFull'> = ({ id, inExpType }, session) => {
  const { kind } = CASH_KINDS[Number(inExpType)] ?? refuse('没有这种收支单');
  const bill = seenBill(kind, id, session);
  const { main, payways } = fullBill(bill, session);
  const catName = categoryNames(session)(Number(inExpType), bill.catId);
  // The captions that fullBill has set are kept, and only the one of the category is added or
  // replaced.
  const vxCaption = { ...main.vxCaption, catId: catName };
  // The single detail is made up from the head, where saving has put category and money.
  const details = [{ catId: bill.catId, money: bill.totalMoney, vxCaption: { catId: catName } }];
  return { main: { ...main, vxCaption }, details, payways };
};

/**
 * The names must stay letter for letter as they are, odd capitals included, since the HandlerOf
 * types above use the same strings. The list and the chart of sums share one handler.
 */
export default {
  'vx-rofa-finInBill-saveBill': allowBill('income', inExp.add, saveCash('income')),
  'vx-rofa-finExpBill-saveBill': allowBill('expense', inExp.add, saveCash('expense')),
  'vx-rofa-finInBill-deleteBill': allow(inExp.add, cancel('income')),
  'vx-rofa-finExpBill-deleteBill': allow(inExp.add, cancel('expense')),
  'vx-rofa-finInExpBill-findBillWithOneDet': allow(inExp.inExp, billsByDay),
  'vx-rofa-finInExpBIll-getBillFull': allow(inExp.inExp, wholeBill),
  'vx-rofa-finInExpDetail-list': allow(inExp.inExp, billsOfCategory),
  'vx-rofa-finInExpBill-findClsSumList': allow(inExp.inExp, sumsByCategory),
  'vx-rofa-finInExpBill-findClsSumChart': allow(inExp.inExp, sumsByCategory),
} satisfies Handlers;
