/*
 * Shows the account of a customer or supplier as a paged statement or a PDF, lists a customer's
 * moves of points, and lets somebody change those points. Both forms of the statement draw on the
 * same worked-out rows, but the page leaves out what a person may not see, where the paper is
 * refused as a whole. Changing points is the one path here that posts to the ledger: it checks the
 * current total, records the change, posts it and then looks at the level again.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { linesOf } from '../../bill/billLines';
import { ownShopIfNeeded } from '../../bill/billList';
import { detailRows } from '../../bill/saleBill';
import { savePdf } from '../../core/documents/files';
import { allow, everybody, maySee, need } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session } from '../../core/people/session';
import { amount } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { post, total } from '../../core/records/ledger';
import { once } from '../../core/records/once';
import { dateText, get, insert, pageOf, roundMoney } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { raiseLevel } from '../../points/vipLevels';
import { getParty, type PartyKind } from '../parties';
import { ADJUSTMENT, nameOfParty, scoreMoves, statementOf } from '../partyMoves';

/** One page of rows that were worked out together. */
const captionedPage = (found: Form[], form: Form, session: Session) => ({
  rows: withCaptions(pageOf(found, form), session),
  total: found.length,
});

/**
 * The party is looked up first and the result dropped: if that throws, no statement is worked out.
 * Page and paper both come through here, so they start from the same rows.
 */
const seenStatement = (kind: PartyKind, form: Form, session: Session) => {
  getParty(kind, form.compId, session);
  return statementOf(ownShopIfNeeded(form, session), session);
};

const balanceRight = (kind: PartyKind) =>
  kind === 'sc_org_supp' ? Generals.providerBalance : Generals.customerBalance;

const statement =
  (kind: PartyKind): Handler =>
  (form, session) => {
    const { rows, sum, ...balances } = seenStatement(kind, form, session);
    const isSeen = maySee(balanceRight(kind), session);
    // Rows with money from other shops aren't bills, and whoever may not see the balance doesn't
    // get them. The running balance is cut from the remaining rows too, as any one of them would
    // give it away.
    const bills = rows.filter(({ otherShopsMoney }) => otherShopsMoney === undefined);
    const shown = isSeen ? rows : bills.map(({ balance: _balance, ...row }) => row);
    const { rechargeMoney: _recharged, otherShopsMoney: _elsewhere, ...openSum } = sum;
    // The total counts the rows after hiding, so it doesn't tell that some were left out. Opening
    // and closing balance are among the balances and go only to whoever may see them.
    return {
      ...captionedPage(shown, form, session),
      ...(isSeen ? { sum, ...balances } : { sum: openSum }),
    };
  };

/** Whoever is sent it reads whose it is, from which shop, and of which days. */
function statementTitle({ compId, proDateGte, proDateLte, shopId }: Form, session: Session) {
  const own =
    Number(shopId) > 0 ? get('shop', shopId, session) : get('unit', session.unitId, session);
  // The Set makes a period of a single day show that day once, and a missing end is dropped, so
  // the joining word stands only between two different days.
  const days = [...new Set([proDateGte, proDateLte])].filter(Boolean).join(say('至'));
  return [say(`${nameOfParty(Number(compId), session)}对账单`), own.name, days].join(' ').trim();
}

/** The statement on paper, for whoever may see the balance. */
const statementFile: Handler = (form, session) => {
  const kind: PartyKind = form.targetType === 'supplier' ? 'sc_org_supp' : 'sc_user_cust';
  // The method is open to everybody in the table below, so this line is what keeps the balance
  // from those without the right to it.
  if (!maySee(balanceRight(kind), session)) refuse('您当前暂无该权限');
  const { rows, beginMoney, endMoney } = seenStatement(kind, form, session);
  const columns = [
    { field: 'proDate', title: '日期' },
    { field: 'billNo', title: '单号' },
    { field: 'totalMoney', title: '单据金额' },
    { field: 'paid', title: '已付' },
    { field: 'balance', title: '余额' },
  ];
  // What goods cost is known to fewer than what is owed for them.
  const showsPrices = kind === 'sc_user_cust' || maySee(Generals.purprice, session);
  // Goods borrow the columns of the bills: code, name, colour, size and number fill the column of
  // the bill number, and their money that of the bill's sum. Without the right to prices the money
  // is left out, not set to 0.
  const goodsOf = (id: number) =>
    withCaptions(detailRows(linesOf(id), session), session).map(
      ({ dresCode, dresName, num, money, vxCaption }) => ({
        billNo: [dresCode, dresName, vxCaption?.colorId, vxCaption?.sizeId, `×${num}`].join(' '),
        ...(showsPrices && { totalMoney: money }),
      }),
    );
  // Turned round on a copy, so that the bills run from the opening balance at the top to the
  // closing one at the bottom. Paid is what was paid and what was recharged: 80 and 20 give 100.
  // With orderType detail each row is followed by its goods.
  const bills = [...rows]
    .reverse()
    .flatMap((bill) => [
      bill.otherShopsMoney === undefined
        ? { ...bill, paid: roundMoney(bill.payMoney + bill.rechargeMoney) }
        : { ...bill, billNo: say('其他门店'), paid: bill.otherShopsMoney },
      ...(form.orderType === 'detail' ? goodsOf(bill.id) : []),
    ]);
  // The title takes the form through ownShopIfNeeded just as the rows do; otherwise the paper
  // could name another shop than the one it counts.
  const table = {
    title: statementTitle(ownShopIfNeeded(form, session), session),
    columns,
    rows: [
      { billNo: say('期初余额'), balance: beginMoney },
      ...bills,
      { billNo: say('期末余额'), balance: endMoney },
    ],
  };
  return { val: savePdf(table, session) };
};

const listScores: Handler = (form, session) => {
  need(Features.customer.query, session);
  const { traderId, bizTypeIn, proDateGte, proDateLte, shopId } = ownShopIfNeeded(form, session);
  const { id } = getParty('sc_user_cust', traderId, session);
  // Empty pieces go before the conversion, because Number('') is 0 and would pass as a type:
  // '1,,2' gives 1 and 2. No types at all means that none are filtered out.
  const types = String(bizTypeIn ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number);
  const found = scoreMoves(id, session).filter((move) => {
    // Days are compared as text, and only the first ten characters count, so a time of day doesn't
    // push a move out of the last day asked for.
    const day = String(move.proDate).slice(0, 10);
    const isInTime = (!proDateGte || day >= proDateGte) && (!proDateLte || day <= proDateLte);
    const isInShop = !(Number(shopId) > 0) || Number(shopId) === move.shopId;
    return isInTime && isInShop && (!types.length || types.includes(move.bizType));
  });
  // Paging comes after the filter, so the total counts matching moves, and only the remarks of the
  // shown page are translated.
  const { rows, ...page } = captionedPage(found, form, session);
  return { ...page, rows: rows.map((move) => ({ ...move, rem: say(move.rem) })) };
};

/** Somebody gives a customer points or takes some; nobody has less than none. */
const adjustScore: Handler = ({ traderId, score, oldScore, rem, shopId }, session) => {
  const { id: custId } = getParty('sc_user_cust', traderId, session);
  // Without a shop in the form the change belongs to the shop of the session.
  const { id: ownShop } = get('shop', Number(shopId) || session.shopId, session);
  const change = amount(score);
  const current = total('score', custId);
  // Whoever typed the change saw oldScore; if he saw 100 and the total is 80 by now, he has to
  // look again. A form without oldScore skips this.
  if (oldScore !== undefined && amount(oldScore) !== current) refuse('客户积分已变动，请重新调整');
  // With 30 points, taking 30 leaves 0 and passes, while taking 50 is refused.
  if (current + change < 0) refuse('积分不能小于0');
  const fields = { custId, score: change, rem, bizType: ADJUSTMENT, proDate: dateText() };
  const { id } = insert('scoreChange', { ...fields, shopId: ownShop }, session);
  // The change is inserted first because the posting stands in the ledger under its id.
  post(id, dateText(), [{ what: 'score', a: custId, num: change }]);
  // The total is read again after posting; current still holds the points from before the change
  // and would give the level of yesterday's sum.
  raiseLevel(custId, total('score', custId), session);
  return { val: id };
};

/**
 * Only some entries are wrapped in a right: the statements hide by themselves what may not be
 * seen, and the list of points checks its right inside. A new entry has to do one or the other.
 */
export default {
  'vx-mdm-searchCustomerBalanceNoteList': statement('sc_user_cust'),
  'vx-mdm-searchSupplierBalanceNoteList': statement('sc_org_supp'),
  'vx-mdm-selectedPDFNote': allow(everybody, statementFile),
  'vx-score-scoreAcctFlow-listByFlowCust': listScores,
  'vx-mdm-saveScoreChange': allow(Features.customer.adjustScore, once(adjustScore)),
} satisfies Record<string, Handler>;
