import { Generals } from '../../../src/core/rights/Generals';
import { withoutFigures } from '../../../src/core/rights/withoutFigures';
import { wrapped } from '../../../src/print/paper/wrapped';
import { linesOf } from '../../bill/billLines';
import { ownShopIfNeeded } from '../../bill/billList';
import { detailRows } from '../../bill/saleBill';
import { savePdf } from '../../core/documents/files';
import { textWidth } from '../../core/documents/printLayout';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import type { PartyKind } from '../../core/people/knownTo';
import { allow, everybody, maySee } from '../../core/people/rights';
import { seenNumber } from '../../core/people/seenNumber';
import type { Handler, Session } from '../../core/people/session';
import { shownMoney } from '../../core/places/shownMoney';
import { withCaptions } from '../../core/records/captions';
import { find, get, pageOf } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { getParty } from '../parties';
import {
  besideGoods,
  nameOfParty,
  type StatementForm,
  seesStatement,
  statementOf,
} from '../partyMoves';
import { statementOnPaper } from '../statementOnPaper';

const listStatement =
  (kind: PartyKind): Handler<StatementForm & Paged> =>
  (form, session) => {
    getParty(kind, form.compId, session);
    const { rows, sum, ...balances } = statementOf(ownShopIfNeeded(form, session), session);
    const isSeen = seesStatement(kind === 'sc_org_supp', session);
    const bills = rows.filter(({ otherShopsMoney }) => otherShopsMoney === undefined);
    const { rechargeMoney: _recharged, otherShopsMoney: _elsewhere, ...openSum } = sum;
    const hidesCosts = kind === 'sc_org_supp' && !maySee(Generals.purprice, session);
    const open = (row: object) => (hidesCosts ? withoutFigures(row) : row);
    const shown = isSeen ? rows : bills.map(({ balance: _balance, ...row }) => open(row));
    return {
      rows: withCaptions(pageOf(shown, form), session),
      total: shown.length,
      ...(isSeen ? { sum, ...balances } : { sum: open(openSum) }),
    };
  };

/** Whoever is sent it reads whose it is, from which shop, and of which days. */
function statementTitle(
  { compId, proDateGte, proDateLte, shopId }: StatementForm,
  session: Session,
) {
  const own =
    Number(shopId) > 0 ? get('shop', shopId, session) : get('unit', session.unitId, session);
  const days = [...new Set([proDateGte, proDateLte])].filter(Boolean).join(say('至'));
  const customer = find('sc_user_cust', compId, session);
  const number = customer && seenNumber(customer.mobile, session);
  const title = say(`${nameOfParty(Number(compId), session)}对账单`);
  return [title, number, own.name, days].filter(Boolean).join(' ');
}

const CHANGES = { discount: '优惠金额', otherCost: '其他费用' };

/** The goods of a bill as lines below it, and what makes its sum of them. */
const goodsLines = (billId: number, billMoney: number | undefined, session: Session) => [
  ...withCaptions(detailRows(linesOf(billId), session), session).map(
    ({ dresCode, dresName, num, money, vxCaption }) => ({
      billNo: [dresCode, dresName, vxCaption?.colorId, vxCaption?.sizeId, `×${num}`].join(' '),
      totalMoney: money,
    }),
  ),
  ...besideGoods(billId, billMoney, session).map(({ name, money }) => ({
    billNo: say(CHANGES[name]),
    totalMoney: money,
  })),
];

const COLUMNS = [
  { field: 'proDate', title: '日期' },
  { field: 'billNo', title: '单号' },
  { field: 'totalMoney', title: '单据金额', isFigure: true },
  { field: 'paid', title: '已付', isFigure: true },
  { field: 'balance', title: '余额', isFigure: true },
];

type Amounts = { billNo?: string } & Partial<Record<'totalMoney' | 'paid' | 'balance', number>>;

function inCurrency({ totalMoney, paid, balance, ...line }: Amounts, session: Session) {
  const shown = (money?: number) => (money === undefined ? '' : shownMoney(money, session));
  return { ...line, totalMoney: shown(totalMoney), paid: shown(paid), balance: shown(balance) };
}

/** What an order puts aside for its goods, or they take of it. */
const depositLine = ({ prepaid }: { prepaid?: number }) =>
  prepaid ? [{ billNo: say('定金'), paid: prepaid }] : [];

/** So many letters have room beside the figures. */
const REMARK_WIDTH = 48;

const remarkLines = ({ rem }: { rem?: string }) =>
  rem
    ? `${say('备注')}: ${rem}`
        .split('\n')
        .flatMap((part) => wrapped(part, (piece) => textWidth(piece) <= REMARK_WIDTH))
        .map((billNo) => ({ billNo }))
    : [];

const NAMES = {
  beginMoney: '期初余额',
  beginDebt: '期初欠款',
  endMoney: '期末余额',
  endDebt: '期末欠款',
};

const printStatement: Handler<StatementForm & Fields<'orderType'>> = (given, session) => {
  const { form, begin, bills, end } = statementOnPaper(given, session);
  const showsGoods = given.orderType === 'detail';
  const table = {
    title: statementTitle(form, session),
    columns: COLUMNS,
    rows: [
      { billNo: say(NAMES[begin.name]), balance: begin.money },
      ...bills.flatMap((bill) => [
        { ...bill, billNo: bill.billNo ?? say('其他单据') },
        ...depositLine(bill),
        ...remarkLines(bill),
        ...(showsGoods ? goodsLines(bill.id, bill.totalMoney, session) : []),
      ]),
      { billNo: say(NAMES[end.name]), balance: end.money },
    ].map((line) => inCurrency(line, session)),
  };
  return { val: savePdf(table, session) };
};

export default {
  'vx-mdm-searchCustomerBalanceNoteList': listStatement('sc_user_cust'),
  'vx-mdm-searchSupplierBalanceNoteList': listStatement('sc_org_supp'),
  'vx-mdm-selectedPDFNote': allow(everybody, printStatement),
} satisfies Handlers;
