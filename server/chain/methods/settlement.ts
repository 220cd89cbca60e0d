/*
 * Gives a shop the statement of its account with a head office, cut down to what the person may
 * see. The rows and the closing balance come from balanceStatement; after that rows are filtered,
 * then paged, and only at the end are hidden figures taken out. Count and sums therefore cover all
 * rows found, not just the page.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { ownShopIfNeeded } from '../../bill/billList';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, maySee } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { get, pageOf, roundMoney, settingOf } from '../../core/records/record';
import { balanceStatement } from '../../customer/partyMoves';
import { upstreamsOf } from '../upstreams';

const MONEY = ['totalMoney', 'payMoney', 'rechargeMoney'];

/**
 * Both rights are needed, because balances give away prices: a step from -0.3 to -0.1 tells of a
 * bill over 0.2.
 */
const seesBalance = (session: Session) =>
  maySee(Generals.purprice, session) && maySee(Generals.providerBalance, session);

/** What of the figures the person may know. */
function seenFigures(figures: object, session: Session) {
  // Hidden figures lose their key altogether. Without the right to purchase prices the balance
  // goes too, as seesBalance asks for both.
  const hidden = [
    ...(maySee(Generals.purprice, session) ? [] : MONEY),
    ...(seesBalance(session) ? [] : ['balance', 'otherShopsMoney']),
  ];
  return Object.fromEntries(Object.entries(figures).filter(([name]) => !hidden.includes(name)));
}

/** The shop's statement with its head office. */
const statement: Handler<
  Fields<'chainUniCode' | 'bizType' | 'proDateGte' | 'proDateLte' | 'shopId'> & Paged
> = ({ chainUniCode, bizType, ...asked }, session) => {
  const offices = upstreamsOf(session, 'chain');
  // Without a code the first head office is taken. A code that matches none is refused just like a
  // shop that has joined no chain.
  const office = chainUniCode
    ? offices.find((one) => one.chainUniCode === String(chainUniCode))
    : offices[0];
  if (!office) refuse('本店未加入连锁');
  // The bizType is held back from this form: balances only add up over all kinds of bills, so the
  // kind is filtered from the finished rows.
  const form = { ...ownShopIfNeeded(asked, session), compId: office.suppId };
  const { rows, endMoney } = balanceStatement(form, session);
  const found = rows
    .filter((row) => !bizType || row.bizType === Number(bizType))
    // Of what happened in other shops nothing is left without its money.
    .filter((row) => row.otherShopsMoney === undefined || seesBalance(session));
  const shown = pageOf(found, asked);
  // A row without the field counts as 0.
  const sumOf = (field: 'totalMoney' | 'payMoney') =>
    roundMoney(found.reduce((all, row) => all + (row[field] ?? 0), 0));
  // The balance is where the whole statement ends, not a sum of the rows found, so choosing a
  // bizType doesn't change it.
  const sum = { totalMoney: sumOf('totalMoney'), payMoney: sumOf('payMoney'), balance: endMoney };
  return {
    rows: withCaptions(
      shown.map((row) => seenFigures(row, session)),
      session,
    ),
    total: found.length,
    sum: seenFigures(sum, session),
    supplier: {
      id: office.suppId,
      name: maySee(Generals.provider, session)
        ? get('sc_org_supp', office.suppId, session).name
        : office.name,
    },
    chains: offices.map((one) => ({ chainUniCode: one.chainUniCode, name: one.name })),
  };
};

export default {
  // Whoever belongs to no head office has nothing to settle.
  'vx-rofa-chain-settle-mode': (_form, session) => ({
    val: upstreamsOf(session, 'chain').length
      ? (settingOf('chainSettlement', session).mode ?? null)
      : null,
  }),
  'vx-rofa-chain-settle-list': allow(Features.diary.chainCheckBalanceNote, statement),
} satisfies Handlers;
